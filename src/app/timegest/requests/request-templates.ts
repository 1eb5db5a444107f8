import { Component, viewChild, type TemplateRef } from '@angular/core';
import { AddHolidays } from './holidays/add-holidays';
import { ChangeHoliday } from './holidays/change-holiday';

/** Draws nothing. A screen places it once, and hands its templates to the dialogs that it opens. */
@Component({
  selector: 'request-templates',
  imports: [AddHolidays, ChangeHoliday],
  templateUrl: './request-templates.html',
})
export class RequestTemplates {
  readonly addHolidays = viewChild.required<TemplateRef<unknown>>('addHolidays');
  readonly changeHolidayForm = viewChild.required<TemplateRef<unknown>>('changeHolidayForm');
}
