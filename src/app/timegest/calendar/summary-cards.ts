import { asText } from '@framework/values/texts';
import type { CalendarResume } from '../events/event-records';

export interface SummaryCard {
  /** The card's key in the view. The keys of its three labels begin with it. */
  key: string;
  main: string;
  secondary: string;
  /** `main` consists of two figures, so the card is wider. */
  isWide?: boolean;
  /** The name of the screen's method that a click on the footer calls. */
  opens?: string;
}

/** Shown in place of a figure that is still loading, or could not be read. */
const UNKNOWN = '–';

export const withoutFigures = (card: SummaryCard): SummaryCard => ({
  ...card,
  main: UNKNOWN,
  secondary: UNKNOWN,
});

/** The cards of a year's figures. A missing figure is 0. */
export function yearCards({ Holidays, Absents, Extrawork }: CalendarResume): SummaryCard[] {
  const figures = [
    Holidays && [Holidays.RemainingDays, Holidays.UsedDays],
    Holidays && [Holidays.Aproved, Holidays.Pending],
    Absents && [Absents.Workdays, Absents.CalendarDays],
    Absents && [Absents.Hours, Absents.Ocurrences],
    Extrawork && [Extrawork.Hours, Extrawork.Ocurrences],
  ];
  return figures.flatMap((pair, index) => {
    if (!pair) return [];
    const [main, secondary] = pair.map((figure) => asText(figure) || '0');
    return [{ key: `resumo${index + 1}`, main, secondary }];
  });
}

/**
 * The cards for compensatory rest and hour bank, with dashes while they load. There is no card for
 * rest if the employee has no figures for it, or if these could not be read.
 */
export function balanceCards(resume: CalendarResume): SummaryCard[] {
  const { Rest, Bhrs, incomplete } = resume;
  const card = (key: string, none: string, figures?: unknown[]): SummaryCard => {
    const [debit, credit, secondary] = (figures ?? []).map((figure) => asText(figure) || none);
    const filled = { key, main: `${debit}/${credit}`, secondary, isWide: true };
    return figures ? filled : withoutFigures(filled);
  };
  const rest = card('resumo6', '0', Rest && [Rest.TotDebit, Rest.TotCredit, Rest.TotBalance]);
  const bank = card('resumo7', '00:00', Bhrs && [Bhrs.DEBITO, Bhrs.CREDITO, Bhrs.SALDO]);
  const isRestAwaited = !('Rest' in resume) && !incomplete;
  return Rest || isRestAwaited ? [{ ...rest, opens: 'openResumoRest' }, bank] : [bank];
}
