import { Component, computed, inject, input, output } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import type { EditScreen } from '@framework/records/record-screen';
import { operationOf } from '@framework/screens/bases/call-service';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { ROW_PIECES } from '../frame/request-row';
import type { MarkingRequestItem } from './marking-request';
import { MarkingsWfService } from './markings-wf-service';

export const MARKINGS_REQUEST_VIEW = 'FenwaGestaoTempo_addMarcacoes';

/** One marking. With a `context`, this is a row of that form, and otherwise a form of its own. */
@Component({
  selector: 'app-marcacoes-wf-form',
  imports: [ROW_PIECES],
  template: `
    @if (loaded()) {
      <request-row [recordScreen]="context() ?? this" [fieldRow]="group()" [index]="index()">
        <div class="kel-pair">
          <request-field key="marcacaoData" type="date" />
          @if ((context() ?? this).isEditable('marcacaoHora')) {
            <request-field key="marcacaoHora" type="time" />
          }
          <request-field key="marcacaoTipo" type="select" domain="PAY_TG_ASS_MAR_ENTRADA_SAIDA" />
        </div>
      </request-row>
    }
  `,
})
export class MarcacoesWfForm extends EditFormBase<MarkingRequestItem> {
  readonly controller = input<AbstractControl>();
  readonly context = input<EditScreen>();
  readonly index = input(0);
  /** Has no effect, but the templates of an organisation's own screens may set it. */
  readonly mode = input<string>();
  readonly formChange = output<this>();

  override service = inject(MarkingsWfService);
  override updateFunc = operationOf(this.service, 'setMarcacaoWf');

  protected readonly group = computed(() => this.controller() ?? this.form());

  constructor() {
    super();
    this.viewName.set(MARKINGS_REQUEST_VIEW);
  }

  /**
   * With a `context`, skips the start of the base class: the parent form has already built this
   * row's controls, and handles the closing of the dialog.
   */
  override async start(): Promise<void> {
    if (this.context()) this.loaded.set(true);
    else await super.start();
    this.formChange.emit(this);
  }
}
