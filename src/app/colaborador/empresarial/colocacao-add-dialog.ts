import { Component, inject } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { KelNgUiField } from '@framework/fields/field/field';
import { autoField } from '@framework/fields/field/field-records';
import { followAnswer } from '@framework/records/follow-answer';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { CompanyInfoService } from './company-info-service';
import {
  areaText,
  PLACEMENT_VIEW,
  subEstablishmentText,
  type PlacementRecord,
} from './placement-record';

@Component({
  selector: 'app-colocacao-add-dialog',
  imports: [KelNgUiField, RecordScreen, RecordValue],
  templateUrl: './colocacao-add-dialog.html',
})
export class ColocacaoAddDialog extends FormBase<PlacementRecord> {
  readonly #company = inject(CompanyInfoService);

  /** Each look-up field, and beside it the field for the date from which its value applies. */
  protected readonly pairs = [
    {
      lookUpId: 'colocacaoAreaFuncAc',
      lookUp: searchField('areaFuncional', ['CD_AREAF', 'CD_AREAF_DS_COMP'], areaText, (text) =>
        this.#company.getAreasFuncionais(text),
      ),
      dateId: 'colocacaoAreaFuncData',
      dateKey: 'dataAreaFuncional',
    },
    {
      lookUpId: 'colocacaoSubEstabelecimento',
      lookUp: searchField('subEstabelecimento', ['ID', 'VALUE'], subEstablishmentText, (text) =>
        this.#company.getSubEstabs(text),
      ),
      dateId: 'colocacaoData',
      dateKey: 'dataColocacao',
    },
  ];

  constructor() {
    super();
    this.viewName.set(PLACEMENT_VIEW);
    this.service.set(this.#company);
    this.submitFn.set(operationOf(this.#company, 'updateInfoGeral'));
  }

  override setInitialValueCheck(): void {
    for (const { lookUp, dateKey } of this.pairs) {
      const control = this.form().get(lookUp.name);
      if (!control) continue;
      const row = control.value;
      // A row without a description still counts as chosen. A row without a code doesn't.
      const { valueValidator: codeKey = '', descValidator: textKey = '' } = lookUp;
      control.setValue(
        asText(fieldOf(row, codeKey)) && { ...row, [textKey]: asText(row[textKey]) },
      );
      const code = () => asText(fieldOf(control.value, codeKey));
      followAnswer(control, code, this.form().get(dateKey));
    }
    super.setInitialValueCheck();
  }
}

function searchField<T>(
  name: string,
  [code, text]: (keyof T & string)[],
  show: (row: unknown) => string,
  search: (text: string) => Observable<T[]>,
) {
  const field = autoField<T>(name, {
    code,
    text,
    show,
    search: (typed, own, stored) => {
      const others = (row: T) => asText(row[code]) !== own;
      // Keep the stored row in the list, even if the search doesn't find it: otherwise the field
      // would clear it, or replace it by the only similar row.
      return search(typed).pipe(map((rows) => (stored ? [stored, ...rows.filter(others)] : rows)));
    },
  });
  return { ...field, showClearBtn: false };
}
