import { dayOfKey, localDate } from '@framework/calendar/state/days';
import { titleOf } from '../schedule-cells';
import { displayText, type ScheduleInfoDay } from '../schedule-records';

/** An employee's day as `EventDetail` and `ScheduleDetail` need it. `key` is "YYYYMMDD". */
export function dayEvent(Cod: string, Name: string | undefined, key: string, day: ScheduleInfoDay) {
  const { Color, HE1, HS1, HE2, HS2, NrMarcacoes, NrMarcacoesMax } = day;
  const date = localDate(dayOfKey(key));
  const person = displayText({ Cod, Name }, 'Cod', 'Name');
  return {
    person,
    shortDescription: person,
    date,
    endDate: date,
    description: titleOf(day),
    getEventCss: () => (Color ? '' : 'schedule'),
    // The theme shows this colour as a stripe, so that the title stays readable on any colour.
    style: Color ? { 'background-color': Color } : {},
    ...{ HE1, HS1, HE2, HS2, NrMarcacoes, NrMarcacoesMax },
    Cod: day.CdHorDaily,
    User: Cod,
    DataIni: key,
    DataFim: key,
  };
}
