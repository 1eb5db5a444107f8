import { Component, input, viewChild, type TemplateRef } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { DispoRecordForm } from '../availability/dispo-record-form';
import { QualificationChart } from '../qualification/qualification-chart';
import { RequestTemplates } from '../requests/request-templates';
import { ScheduleDetail } from '../schedules/change/schedule-detail';
import { amountText } from './expense-amount';

type Template = TemplateRef<unknown>;

/** The screen that contains `event-templates`. */
export interface TemplateHost {
  labelText(key: string): string;
  openHistory(process: unknown): void;
}

/** Renders nothing by itself: it contains the templates that an event's dialogs show. */
@Component({
  selector: 'event-templates',
  imports: [
    DispoRecordForm,
    MatIcon,
    MatIconButton,
    QualificationChart,
    RequestTemplates,
    ScheduleDetail,
  ],
  templateUrl: './event-templates.html',
  styleUrl: './event-templates.scss',
})
export class EventTemplates {
  readonly host = input.required<TemplateHost>();

  readonly wfmStatus = viewChild.required<Template>('wfmStatus');
  readonly absRejectedList = viewChild.required<Template>('absRejectedList');
  readonly expenseAmount = viewChild.required<Template>('expenseAmount');
  readonly dispoDetalhe = viewChild.required<Template>('dispoDetalhe');
  readonly scheduleMarks = viewChild.required<Template>('scheduleMarks');
  readonly addDispRecord = viewChild.required<Template>('addDispRecord');
  readonly showQualificacao = viewChild.required<Template>('showQualificacao');
  /** `addAbsence`, `changeHolidayForm` and the other request forms. */
  readonly requests = viewChild.required(RequestTemplates);

  protected readonly amountText = amountText;
  protected readonly history = ownTexts({ pt: 'Histórico', en: 'History' });
}
