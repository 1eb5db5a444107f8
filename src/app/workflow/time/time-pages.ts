import { Component, inject } from '@angular/core';
import { AvailabilityService } from '@app/timegest/availability/availability-service';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import type { ServerRow } from '@core/http/read-reply';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { RecordCards } from '@framework/records/record-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { asText } from '@framework/values/texts';
import { DetailState } from '../approval/detail-state';
import { PendingOnlyPage } from '../approval/pending-only-page';
import { SideCards } from '../approval/side-cards';
import { SideList } from '../approval/side-list';
import { WorkflowDetailBase } from '../approval/workflow-detail-base';
import { DisponibilidadeCard } from '../cards/disponibilidade-card';
import { AbsentCard, EventosCard, HolidayCard, MarcacaoCard } from '../cards/time-cards';
import { TaskCard, TrocaHorarioCard } from '../cards/time-cards';

/** So many because approvers look through all records before they decide. */
const CARDS_AT_ONCE = 30;

@Component({
  selector: 'detalhe-ausencia',
  imports: [AbsentCard, DetailState, RecordCards],
  template: `
    @if (loaded() && contentPrt(); as request) {
      <record-cards [empty]="false">
        <absentCard [card]="request" [viewConfig]="viewConfig()" />
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class AbsenceApprovalDetail extends PendingOnlyPage<ServerRow> {
  override service = inject(TimegestEventsService);
  override prtFunc = operationOf(this.service, 'getAbsencePrtByKey');

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addAusencia');
  }
}

@Component({
  selector: 'detalhe-tarefas',
  imports: [DetailState, RecordCards, TaskCard],
  template: `
    @if (loaded() && contentPrt(); as request) {
      <record-cards [empty]="false">
        <taskCard [card]="request" [viewConfig]="viewConfig()" />
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class TasksApprovalDetail extends PendingOnlyPage<ServerRow> {
  override service = inject(TimegestEventsService);
  override prtFunc = operationOf(this.service, 'getTaskPrtByKey');

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addTask');
  }
}

@Component({
  selector: 'detalhe-marcacao',
  imports: [DetailState, MarcacaoCard, RecordCards],
  template: `
    @if (loaded()) {
      <record-cards [empty]="false">
        @for (clocking of contentPrt(); track $index) {
          <marcacaoCard [card]="clocking" [viewConfig]="viewConfig()" />
        }
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class MarkingsApprovalDetail extends PendingOnlyPage<ServerRow[]> {
  override service = inject(TimegestEventsService);
  override prtFunc = operationOf(this.service, 'getMarcacoesWFPrtByKey');

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addMarcacoes');
  }
}

@Component({
  selector: 'detalhe-troca-horario',
  imports: [DetailState, RecordCards, TrocaHorarioCard],
  template: `
    @if (loaded()) {
      <record-cards [empty]="false">
        @for (swap of contentPrt(); track $index) {
          <trocaHorarioCard [card]="swap" [viewConfig]="viewConfig()" />
        }
      </record-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class ScheduleSwapApprovalDetail extends PendingOnlyPage<ServerRow[]> {
  override service = inject(TimegestEventsService);
  override prtFunc = operationOf(this.service, 'getEscalaHoraria');

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addTrocaHorario');
  }
}

/** A holiday request, and below it the employee's other holidays and absences on the same days. */
@Component({
  selector: 'detalhe-ferias-mobile',
  imports: [DetailState, EventosCard, HolidayCard, RecordCards, SideCards],
  template: `
    @if (loaded() && contentPrt(); as request) {
      <record-cards [empty]="false">
        <holidayCard [card]="request" [viewConfig]="viewConfig()" />
      </record-cards>
      <side-cards
        [list]="crossing"
        [rows]="contentNormal()"
        [heading]="getLabel('labelCruzamentos')"
        [noData]="getLabel('labelSemCruzamentos')"
      >
        @for (event of contentNormal(); track $index) {
          <app-eventos-card [card]="event" [viewConfig]="viewConfig()" />
        }
      </side-cards>
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class HolidaysApprovalDetail extends WorkflowDetailBase<ServerRow, ServerRow[]> {
  override service = inject(TimegestEventsService);
  override prtFunc = operationOf(this.service, 'getHolidayPrtByKey');
  override getFunc = operationOf(this.service, 'getHolAbsBetweenDates');
  override extraViewNames = ['FenwaGestaoTempo_changeFerias', 'FenwaFluxo_CrossEvents_Records'];

  protected readonly crossing = new SideList(() => this.start());

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addFerias');
  }

  override callGetViewMethod(): Promise<ServerRow[]> {
    const { Nre, DtStart, DtEnd } = this.contentPrt() ?? {};
    return this.crossing.read(
      this.service.getHolAbsBetweenDates<ServerRow>(asText(Nre), asText(DtStart), asText(DtEnd)),
    );
  }
}

/**
 * The records of an availability group. They are requested at the same time as the views, and may
 * arrive later.
 */
@Component({
  selector: 'app-detalhe-dispo-mobile',
  imports: [DetailState, DisponibilidadeCard, MoreCards, SideCards],
  template: `
    @if (loaded()) {
      <side-cards [list]="records" [rows]="contentNormal()" [noData]="getLabel('noData')">
        @for (record of cards.visible(); track $index) {
          <app-disponibilidade-card [card]="record" [viewConfig]="viewConfig()" />
        }
      </side-cards>
      <more-cards [list]="cards" />
    } @else {
      <detail-state [page]="this" />
    }
  `,
})
export class AvailabilityApprovalDetail extends WorkflowDetailBase<never, ServerRow[]> {
  override service = inject(AvailabilityService);
  override usePrt = false;

  protected readonly records = new SideList(() => this.start());
  protected readonly cards = new GrowingList(() => this.contentNormal() ?? [], CARDS_AT_ONCE);

  constructor() {
    super();
    this.viewName.set('FenwaFluxo_Disp_Records');
  }

  override isShown(): boolean {
    return super.isShown() && !!this.contentNormal()?.length;
  }

  override getParameters(): Promise<void> {
    const activity = this.workflowService.getSelectedActivity();
    this.contentNormal.set(undefined);
    void this.records
      .read(this.service.getDispoRecords(activity?.user_key, activity?.itmKey))
      .then((records) => this.contentNormal.set(records.map((record) => ({ ...record }))));
    return super.getParameters();
  }

  override getView(): Promise<void> | void {
    return this.afterGet();
  }
}
