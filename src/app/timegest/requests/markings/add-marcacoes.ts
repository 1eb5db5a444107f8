import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  viewChildren,
} from '@angular/core';
import { MultiForm } from '@framework/fields/multi-form/multi-form';
import type { StepperFormList } from '@framework/fields/stepper/stepper-form-entry';
import { operationOf } from '@framework/screens/bases/call-service';
import { RequestForm } from '../frame/request-form';
import { todayPeriod, type Day, type Period } from '../frame/request-rows';
import { MarcacoesWfForm, MARKINGS_REQUEST_VIEW } from './marcacoes-wf-form';
import { MarkingRequest, MarkingRequestItem } from './marking-request';
import { MarkingsWfService } from './markings-wf-service';

/** The form to request missing markings. All rows are in one step, where the user can add more. */
@Component({
  selector: 'add-marcacoes',
  imports: [MarcacoesWfForm, MultiForm],
  templateUrl: './add-marcacoes.html',
})
export class AddMarcacoes extends RequestForm<MarkingRequestItem, MarkingRequest> {
  override service = inject(MarkingsWfService);
  override updateFunc = operationOf(this.service, 'setMarcacoesWf');

  protected readonly listKey = 'marcacoes';
  /** The next row to add. It has the day of the last row, which often lacks more markings. */
  protected readonly freshRow = computed(() => {
    const day: Day = this.rows().at(-1)?.get('marcacaoData')?.value;
    return this.rowFor({ ...todayPeriod(), ...(day && { dataInicio: day }) });
  });

  readonly #injector = inject(Injector);
  private readonly rowElements = viewChildren<unknown, ElementRef<HTMLElement>>('markingRow', {
    read: ElementRef,
  });

  constructor() {
    super();
    this.viewName.set(MARKINGS_REQUEST_VIEW);
  }

  protected rowFor({ dataInicio }: Period): MarkingRequestItem {
    return new MarkingRequestItem({ data: dataInicio });
  }

  protected requestOf(rows: MarkingRequestItem[]): MarkingRequest {
    return new MarkingRequest(rows);
  }

  /**
   * Moves the focus to the new row. The button that has added it is disabled until the row is
   * filled in, and would lose the focus.
   */
  protected focusNewRow(): void {
    afterNextRender(
      () => this.rowElements().at(-1)?.nativeElement.querySelector('input')?.focus(),
      {
        injector: this.#injector,
      },
    );
  }

  protected override buildSteps(): StepperFormList {
    const group = this.form().controls[this.listKey];
    return [
      { title: this.getLabel('Titulo'), group, template: this.rowTemplate(), optional: false },
    ];
  }
}
