import { AddAbsence } from './absences/add-absence';
import { AddBhrs } from './extra-work/add-bhrs';
import { AddExtrawork } from './extra-work/add-extrawork';
import { AddHolidays } from './holidays/add-holidays';
import { AddMarcacoes } from './markings/add-marcacoes';
import { AddTrocaHorario } from './schedule-swap/add-troca-horario';
import { AddTask } from './tasks/add-task';

/** The `imports` of a component that can show any kind of request. */
export const REQUEST_FORMS = [
  AddHolidays,
  AddAbsence,
  AddExtrawork,
  AddBhrs,
  AddTask,
  AddTrocaHorario,
  AddMarcacoes,
] as const;
