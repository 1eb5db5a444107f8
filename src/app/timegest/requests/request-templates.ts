import { Component, viewChild, type TemplateRef } from '@angular/core';
import { AddEvents } from './add-events';
import { ChangeHoliday } from './holidays/change-holiday';
import { AddAbsence } from './absences/add-absence';
import { AddBhrs } from './extra-work/add-bhrs';
import { AddExtrawork } from './extra-work/add-extrawork';
import { AddHolidays } from './holidays/add-holidays';
import { AddMarcacoes } from './markings/add-marcacoes';
import { AddTrocaHorario } from './schedule-swap/add-troca-horario';
import { AddTask } from './tasks/add-task';

type Template = TemplateRef<unknown>;

/**
 * Renders nothing by itself. A screen contains it once, and passes its templates to the dialogs
 * that it opens. The code that a template needs is loaded when the template is first shown.
 */
@Component({
  selector: 'request-templates',
  imports: [
    AddEvents,
    ChangeHoliday,
    AddAbsence,
    AddBhrs,
    AddExtrawork,
    AddHolidays,
    AddMarcacoes,
    AddTask,
    AddTrocaHorario,
  ],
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
