import { isoDay } from '@framework/dates/iso-day';
import { formatMoney } from '@framework/values/money';
import { readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import type { AvailableAdvance, ExpensePaymentType } from '../expense-rows';
import type { ExpenseLine } from '../line/expense-line';

/** Which fields and steps a report needs for a payment type. */
export function paymentRules(type: ExpensePaymentType, withIban: boolean) {
  const byTransfer = type === 'T';
  return {
    iban: byTransfer && withIban,
    nib: byTransfer && !withIban,
    card: ['CC', 'CF', 'CP'].includes(type),
    hasAdvancesAndDisplacements: type !== 'A',
  };
}

export interface Period {
  start: unknown;
  end: unknown;
}

/**
 * The period of all lines, from the earliest to the latest day. The latest day may be a line's
 * start, since a stored line may end before it starts.
 */
export function periodOf(lines: readonly ExpenseLine[]): Period {
  const inOrder = (days: unknown[]) =>
    days
      .filter((day) => readDate(day).isValid())
      .sort((one, other) => readDate(one).diff(readDate(other)));
  const starts = lines.map(({ data, dataInicio }) => dataInicio || data);
  const ends = lines.map(({ dataFim }) => dataFim);
  return { start: inOrder(starts).at(0), end: inOrder([...starts, ...ends]).at(-1) };
}

/**
 * Whether a start or end typed by the user (`set`) still applies: not if the lines have changed
 * since, and now start before it or end after it. `then` is the lines' period when the user typed.
 */
export function stillApplies(bound: keyof Period, set: unknown, lines: Period, then?: Period) {
  if (!set) return false;
  const [day, limit] = [readDate(set), readDate(lines[bound])];
  const isInside = bound === 'start' ? day.isAfter(limit, 'day') : day.isBefore(limit, 'day');
  return !isInside || isoDay(lines[bound]) === isoDay(then?.[bound]);
}

/** "01-03-2026 - A-61 - 50,00 €(100,00 €)": what is left of the advance, and what it was. */
export function advanceText(advance: AvailableAdvance): string {
  const { DATE_ADV, REFERENCE, BALANCE, ADVANC_VALUE, CODE } = advance;
  return [
    DATE_ADV && REFERENCE ? `${DATE_ADV} - ${REFERENCE} - ` : '',
    asText(BALANCE) && CODE ? formatMoney(BALANCE, CODE) : '',
    asText(ADVANC_VALUE) && CODE ? `(${formatMoney(ADVANC_VALUE, CODE)})` : '',
  ].join('');
}
