import { Component, viewChild, type TemplateRef } from '@angular/core';
import { AddEvents } from './add-events';
import { ChangeHoliday } from './holidays/change-holiday';
import { REQUEST_FORMS } from './request-forms';

type Template = TemplateRef<unknown>;

/** Draws nothing. A screen places it once, and hands its templates to the dialogs that it opens. */
@Component({
  selector: 'request-templates',
  imports: [AddEvents, ChangeHoliday, REQUEST_FORMS],
  templateUrl: './request-templates.html',
})
export class RequestTemplates {
  readonly addHolidays = viewChild.required<Template>('addHolidays');
  readonly addAbsence = viewChild.required<Template>('addAbsence');
  readonly addExtrawork = viewChild.required<Template>('addExtrawork');
  readonly addBhrs = viewChild.required<Template>('addBhrs');
  readonly addTask = viewChild.required<Template>('addTask');
  readonly addTrocaHor = viewChild.required<Template>('addTrocaHor');
  readonly addMarcacoes = viewChild.required<Template>('addMarcacoes');
  readonly addEvents = viewChild.required<Template>('addEvents');
  readonly changeHolidayForm = viewChild.required<Template>('changeHolidayForm');
}
