import { Component, input } from '@angular/core';
import { KelNgUiField } from '@framework/fields/field/field';
import type { FormBase } from '@framework/screens/bases/form-base';

type PeriodForm = Pick<
  FormBase,
  'form' | 'isVisible' | 'isEditable' | 'isRequired' | 'getLabel' | 'getHelpText'
>;

/** The fields for a form's period, `dtIni` to `dtFim`. The end can't be before the start. */
@Component({
  selector: 'period-fields',
  imports: [KelNgUiField],
  template: `
    @let form = screen();
    @for (key of ['dtIni', 'dtFim']; track key) {
      <div>
        <kel-ng-ui-field
          type="date"
          [id]="key"
          [context]="form"
          [controller]="form.form().get(key)"
          [placeholder]="form.getLabel(key)"
          [isVisible]="form.isVisible(key)"
          [isEditable]="form.isEditable(key)"
          [isRequired]="form.isRequired(key)"
          [configDate]="{
            startView: 'month',
            minDate: $last ? start() : undefined,
            helpText: form.getHelpText(key),
            showHelpText: !!form.getHelpText(key),
          }"
        />
      </div>
    }
  `,
  host: { class: 'kel-pair' },
})
export class PeriodFields {
  readonly screen = input.required<PeriodForm>();

  protected start(): unknown {
    return this.screen().form().get('dtIni')?.value || undefined;
  }
}
