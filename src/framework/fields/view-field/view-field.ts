import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { asText } from '@framework/values/texts';

/** A value to read: its label above it, and a grey bar when it is empty. */
@Component({
  selector: 'view-field',
  template: `
    <div class="kel-label">{{ label() }}</div>
    <div class="value" [class.cut]="cut()" [attr.id]="id()" [attr.title]="cut() ? text() : null">
      @if (text()) {
        <span>{{ text() }}</span>
      } @else {
        <span class="kel-no-value" role="img" [attr.aria-label]="texts().none"></span>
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

  protected readonly texts = ownTexts({
    pt: { none: 'Sem valor', yes: 'Sim' },
    en: { none: 'No value', yes: 'Yes' },
  });
  protected readonly text = computed(() =>
    this.value() === true ? this.texts().yes : asText(this.value()),
  );
}
