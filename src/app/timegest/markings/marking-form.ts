import { Component, inject, input } from '@angular/core';
import { MAT_DIALOG_DATA } from '@angular/material/dialog';
import { toFailedSave, type SaveResult } from '@core/http/save-result';
import { KelNgUiDomainsSelect } from '@framework/fields/domains/domains-select';
import { KelNgUiTimeAutocomplete } from '@framework/fields/time/time-autocomplete';
import { CardDialogBase } from '@framework/screens/bases/card-dialog-base';
import type { ViewConfig } from '@framework/view-config/view-config';
import { AttendanceService } from '../attendance/attendance-service';
import { ClockMarking, MarkingRowTemplate, type MarkingRecord } from './clock-marking';
import { readDay } from './server-day';

/**
 * The time and direction of one marking. The parent dialog shows the result of a save, and closes.
 */
@Component({
  selector: 'marcacao-form',
  imports: [KelNgUiDomainsSelect, KelNgUiTimeAutocomplete],
  template: `
    @if (loaded()) {
      @if (form().get('marcacoesHora'); as hour) {
        <kel-ng-ui-time-autocomplete
          [controller]="hour"
          [label]="getLabel('marcacoesHora')"
          [required]="getRequired('marcacoesHora')"
        />
      }
      @if (isEditable('marcacoesTipo')) {
        <kel-ng-ui-domains-select
          domainName="PAY_TG_ASS_MAR_ENTRADA_SAIDA"
          [controller]="form().get('marcacoesTipo')"
          [defaultValue]="getDomainValue('marcacoesTipo')"
          [label]="getLabel('marcacoesTipo')"
          [required]="getRequired('marcacoesTipo')"
          [showHelpText]="showHelpText('marcacoesTipo')"
          [helpText]="getHelpText('marcacoesTipo')"
        />
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--kel-space-3);
    }

    .kel-input {
      flex: 1 1 7.5rem;
    }
  `,
})
export class MarkingForm extends CardDialogBase<ClockMarking> {
  readonly marca = input.required<MarkingRecord>();
  readonly configView = input<ViewConfig>();

  readonly #service = inject(AttendanceService);
  readonly #day = inject<{ date?: string } | null>(MAT_DIALOG_DATA, { optional: true })?.date;

  override hasPreviousVal = true;

  override start(): Promise<void> {
    const card = new ClockMarking(this.marca());
    card.marcacoesData ??= readDay(this.#day);
    // The dialog's mode is "EDIT", but these fields follow the rules in the view's `insert` part.
    this.data = { mode: 'ADD', card, viewConfig: this.configView() };
    return super.start();
  }

  /**
   * The view also contains the attendance screen's required dates. Nobody can fill them in here, so
   * they must not block a save.
   */
  override childInit(): void {
    for (const [key, control] of Object.entries(this.form().controls)) {
      if (key !== 'marcacoesHora' && key !== 'marcacoesTipo') control.disable();
    }
  }

  override setInitialValueCheck(): void {
    super.setInitialValueCheck();
    // An added marking can be saved without another change.
    if (this.marca() instanceof MarkingRowTemplate) this.form().markAsDirty();
  }

  override async update(): Promise<SaveResult> {
    this.getFormValues();
    this.submitting.set(true);
    const result = await this.#service.setMarcacoes(this.content()).catch(toFailedSave);
    this.submitting.set(false);
    if (result.status > 0) this.form().markAsPristine();
    return result;
  }
}
