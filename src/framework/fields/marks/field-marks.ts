import { Component, input, ViewEncapsulation } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { MatTooltip } from '@angular/material/tooltip';
import { ownTexts } from '@core/config/own-texts';
import { EMPTY_OLD_VALUE } from '@framework/values/old-value';
import { asText } from '@framework/values/texts';

/** `showOld` and `showHelpText` are flags: any truthy value counts as true. */
export interface Marks {
  showOld?: unknown;
  /** The value before the pending change. */
  oldText?: unknown;
  showHelpText?: unknown;
  helpText?: unknown;
}

/**
 * The icons for the old value and for help. Their texts show on hover, click and keyboard focus.
 * In a form field: `<kel-field-marks matTextSuffix [marks]="…" />`.
 */
@Component({
  selector: 'kel-field-marks',
  imports: [MatIcon, MatTooltip],
  templateUrl: './field-marks.html',
  styleUrl: './field-marks.scss',
  // The tooltip is rendered outside the component, where scoped styles wouldn't reach it.
  encapsulation: ViewEncapsulation.None,
  host: { class: 'kel-marks' },
})
export class FieldMarks {
  readonly marks = input.required<Marks>();

  readonly #texts = ownTexts({
    pt: { old: 'Valor anterior', help: 'Ajuda', empty: EMPTY_OLD_VALUE },
    en: { old: 'Previous value', help: 'Help', empty: 'Empty field' },
  });

  protected shown() {
    const { showOld, oldText, showHelpText, helpText } = this.marks();
    const { old, help, empty } = this.#texts();
    const oldShown = oldText === EMPTY_OLD_VALUE ? empty : asText(oldText);
    return [
      ...(showOld ? [{ icon: 'rate_review', name: old, text: oldShown }] : []),
      ...(showHelpText ? [{ icon: 'help', name: help, text: asText(helpText) }] : []),
    ];
  }
}
