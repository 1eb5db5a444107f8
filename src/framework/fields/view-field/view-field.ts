import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { SanitizeHtml } from '@framework/files/sanitize-html';
import { asText } from '@framework/values/texts';

/** A value to read: its label above it, and a grey bar when it is empty. */
@Component({
  selector: 'view-field',
  imports: [SanitizeHtml],
  template: `
    <div class="kel-label">{{ label() }}</div>
    <div class="value" [class.cut]="cut()" [attr.id]="id()" [attr.title]="cut() ? text() : null">
      @for (paragraph of paragraphs(); track $index) {
        <div class="formatted" [sanitizeHtml]="paragraph"></div>
      } @empty {
        @if (blank() || !plainText()) {
          <span class="kel-no-value" role="img" [attr.aria-label]="texts().none"></span>
        }
        @if (plainText()) {
          <span>{{ plainText() }}</span>
        }
      }
    </div>
  `,
  styleUrl: './view-field.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[attr.id]': 'null' },
})
export class ViewField {
  /** The element id of the value. */
  readonly id = input<string>();
  readonly label = input('', { transform: asText });
  readonly value = input<unknown>();
  /** One line that ends in an ellipsis. Otherwise the value wraps and keeps its line breaks. */
  readonly cut = input(false);
  /** The value is HTML, or a list of such texts with a paragraph each. */
  readonly formatted = input(false);
  /** Shows the grey bar of an empty value even if there is a text. The text follows the bar. */
  readonly blank = input(false);

  protected readonly texts = ownTexts({
    pt: { none: 'Sem valor', yes: 'Sim' },
    en: { none: 'No value', yes: 'Yes' },
  });
  protected readonly paragraphs = computed(() =>
    this.formatted() ? [this.value()].flat().map(asText).filter(Boolean) : [],
  );
  protected readonly text = computed(() =>
    this.value() === true ? this.texts().yes : asText(this.value()),
  );
  protected readonly plainText = computed(() => (this.formatted() ? '' : this.text()));
}
