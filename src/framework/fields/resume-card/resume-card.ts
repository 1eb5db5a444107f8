import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
} from '@angular/core';
import { asText } from '@framework/values/texts';

/** A small summary: a title, one value with its caption, and a footer that may be clickable. */
@Component({
  selector: 'kel-ng-ui-cardresume',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class]': "compact() ? 'compact' : 'kel-card'" },
  templateUrl: './resume-card.html',
  styleUrl: './resume-card.scss',
})
export class KelNgUiCardresume {
  readonly title = input('', { transform: asText });
  readonly mainValue = input('', { transform: asText });
  readonly mainLabel = input('', { transform: asText });
  readonly secValue = input('', { transform: asText });
  readonly secLabel = input('', { transform: asText });
  /** Lower, and with square corners: for several cards in a row. */
  readonly compact = input(false, { transform: booleanAttribute });
  readonly context = input<object>();
  /** The name of the method of `context` that a click on the footer calls. */
  readonly label2ClickFunction = input('');

  protected readonly operation = computed(() => {
    const found: unknown = Reflect.get(this.context() ?? {}, this.label2ClickFunction());
    return typeof found === 'function' ? found : undefined;
  });

  label2Click(): void {
    this.operation()?.call(this.context());
  }
}
