import { Component, inject, input, viewChild, type TemplateRef } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import { ExtraWorkService } from '@app/timegest/requests/extra-work/extra-work-service';
import type { ServerRow } from '@core/http/read-reply';
import type { CardAction } from '@framework/records/record-card';
import { operationOf } from '@framework/screens/bases/call-service';
import { AppConfirmationDialog } from '@framework/screens/dialogs/confirmation-dialog';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { asText } from '@framework/values/texts';
import { ActingCardBase } from './acting-card-base';
import type { CardLayout } from './card-layout';
import { ExtraWorkJustification } from './extra-work-justification';
import { JustificationForm } from './justification-form';
import { RequestCard } from './request-card';
import { DAYS, DESCRIPTION, HOURS, REQUESTER } from './time-cards';

const PREMIUM_QUESTIONS = {
  S: { title: 'ativarPremioChamada', message: 'msgativarPremioChamada' },
  N: { title: 'inativarPremioChamada', message: 'msgInativarPremioChamada' },
};

/**
 * A request for extra work. The approver may switch its call-out pay on or off, and edit its
 * justification.
 */
@Component({
  selector: 'extraworkCard',
  imports: [JustificationForm, RequestCard],
  template: `
    <request-card [of]="this" [actions]="actions()" [keepsMenu]="true" />

    <ng-template #FundamentacaoForm let-data="data" let-dialogRef="dialogRef" let-dialog="dialog">
      <app-ew-fundamentacao-form
        [content]="data.content"
        [id]="data.id"
        [dialogRef]="dialogRef"
        [mode]="data.mode"
        [service]="data.service"
        [submitFn]="data.submitFn"
        (formChange)="dialog.onFormChanges($event)"
      />
    </ng-template>
  `,
})
export class ExtraworkCard extends ActingCardBase {
  /** The request's key, to read its record again after a change. */
  readonly id = input('');

  readonly #extraWork = inject(ExtraWorkService);
  readonly #events = inject(TimegestEventsService);
  private readonly form = viewChild.required<TemplateRef<unknown>>('FundamentacaoForm');

  layout(): CardLayout {
    return {
      ...REQUESTER,
      fields: [
        ...DAYS,
        ...HOURS,
        DESCRIPTION,
        { key: 'fundamentacao', field: 'Fundamentacao' },
        { key: 'dtFundamentacao', field: 'DtFundamentacao' },
        { key: 'tipoPlan', field: 'TipoPlan', domain: 'PAY_TG_OT_XW_TIPO_PLAN' },
      ],
    };
  }

  trocarPremio(premium: 'S' | 'N'): Promise<void> {
    return this.change({ dialog: AppConfirmationDialog, ...PREMIUM_QUESTIONS[premium] }, () =>
      this.#extraWork.setChangePremioWfm(asText(this.card()['ID']), premium),
    );
  }

  editFundamentacao(): Promise<void> {
    return this.act(() => this.#edit());
  }

  protected entries(): CardAction[] {
    const { Type, PremioChamada, Status } = this.card();
    const premium = Type === 'T' && PremioChamada;
    return [
      ...this.entry('inativarPremioChamada', premium === 'S', () => this.trocarPremio('N')),
      ...this.entry('ativarPremioChamada', premium === 'N', () => this.trocarPremio('S')),
      ...this.entry('editFundamentacao', Status === 'PEN', () => this.editFundamentacao()),
    ];
  }

  protected read(): Promise<ServerRow | undefined> {
    return this.#events.getExtraWorkPrtByKey(this.id());
  }

  #edit(): Promise<unknown> {
    const { ID, id, DtFundamentacao, Fundamentacao, TipoPlan } = this.card();
    const data = {
      mode: 'edit',
      template: this.form(),
      id,
      content: new ExtraWorkJustification({
        id: ID,
        dt_fundamentacao: DtFundamentacao,
        fundamentacao: Fundamentacao,
        tipo_plan: TipoPlan,
      }),
      service: this.#extraWork,
      submitFn: operationOf(this.#extraWork, 'changeFundamentacaoWF'),
    };
    return firstValueFrom(this.dialogs.open(GenericFormDialogComponent, { data }).afterClosed());
  }
}
