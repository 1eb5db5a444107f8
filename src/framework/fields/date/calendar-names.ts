import { MatDatepickerIntl } from '@angular/material/datepicker';
import { ownTexts } from '@core/config/own-texts';

const PORTUGUESE: Partial<MatDatepickerIntl> = {
  calendarLabel: 'Calendário',
  openCalendarLabel: 'Abrir calendário',
  closeCalendarLabel: 'Fechar calendário',
  prevMonthLabel: 'Mês anterior',
  nextMonthLabel: 'Mês seguinte',
  prevYearLabel: 'Ano anterior',
  nextYearLabel: 'Ano seguinte',
  prevMultiYearLabel: '24 anos anteriores',
  nextMultiYearLabel: '24 anos seguintes',
  switchToMonthViewLabel: 'Escolher dia',
  switchToMultiYearViewLabel: 'Escolher mês e ano',
};

/** The names of the calendar's buttons in the user's language. Material has only English ones. */
export function calendarNames(): MatDatepickerIntl {
  const names = ownTexts({ pt: PORTUGUESE, en: {} });
  const all = Object.assign(new MatDatepickerIntl(), names());
  // For screen readers: Material's own label is in English, and differs from the visible text.
  all.formatYearRangeLabel = all.formatYearRange;
  return all;
}
