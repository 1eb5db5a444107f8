import { Component, inject } from '@angular/core';
import { TourStep } from '@core/tour/tour-step';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { LoadState } from '@framework/screens/load-state';
import { EmployeeReadTabBase } from '../bases/employee-read-tab-base';
import { IdentificationService } from '../identificacao/identification-service';
import { PayrollRecordService } from '../processamento/payroll-record-service';
import { CompanyInfoService } from './company-info-service';
import { ProfessionalInfoService } from './professional-info-service';

@Component({
  selector: 'gerais-view',
  imports: [LoadState, RecordHeading, RecordScreen, RecordValue, TourStep],
  templateUrl: './gerais-view.html',
  styleUrl: '../record-tab/read-sheets.scss',
})
export class GeraisView extends EmployeeReadTabBase<object> {
  readonly #company = inject(CompanyInfoService);
  readonly #identification = inject(IdentificationService);
  readonly #professional = inject(ProfessionalInfoService);
  readonly #payroll = inject(PayrollRecordService);

  constructor() {
    super();
    this.viewName.set('FenwaColaborador_gerais');
  }

  /** Merges four records. If several have the same field, the last one wins, even if empty. */
  protected async read(employee: string): Promise<object> {
    const records = await Promise.all([
      this.#company.getInfoGeral(employee),
      this.#identification.getCadastro(employee),
      this.#professional.geInfoProf(employee),
      this.#payroll.getCadastroVencimento(employee),
    ]);
    return Object.assign({}, ...records);
  }
}
