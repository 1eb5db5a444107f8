import { Component, Directive, inject } from '@angular/core';
import { TourStep } from '@core/tour/tour-step';
import { RecordHeading } from '@framework/records/record-heading';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { LoadState } from '@framework/screens/load-state';
import { EmployeeReadTabBase } from '../bases/employee-read-tab-base';
import { ProfessionalService } from './professional-service';

/** Merges professional and general data. If both have the same field, the general one wins. */
@Directive()
abstract class ClassificationsTab extends EmployeeReadTabBase<object> {
  readonly #service = inject(ProfessionalService);

  protected async read(employee: string): Promise<object> {
    const [professional, general] = await Promise.all([
      this.#service.geInfoProf(employee),
      this.#service.getInfoGeral(employee),
    ]);
    return { ...professional, ...general };
  }
}

@Component({
  selector: 'app-classificacoes-internas',
  imports: [LoadState, RecordHeading, RecordScreen, RecordValue, TourStep],
  templateUrl: './classificacoes-internas.html',
  styleUrl: '../record-tab/read-sheets.scss',
})
export class ClassificacoesInternas extends ClassificationsTab {
  constructor() {
    super();
    this.viewName.set('FenwaColaborador_classificacoesInternas');
  }
}

@Component({
  selector: 'classificacoes-oficiais-view',
  imports: [LoadState, RecordHeading, RecordScreen, RecordValue, TourStep],
  templateUrl: './classificacoes-oficiais.html',
  styleUrl: '../record-tab/read-sheets.scss',
})
export class ClassificacoesOficiaisView extends ClassificationsTab {
  constructor() {
    super();
    this.viewName.set('FenwaColaborador_classificacoesOficiais');
  }
}
