import { formatMoney } from '@framework/values/money';
import { readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import type { AvailableAdvance, ExpensePaymentType } from '../expense-rows';
import type { ExpenseLine } from '../line/expense-line';

/** What a payment type asks of a report. */
export function paymentRules(type: ExpensePaymentType, withIban: boolean) {
  const byTransfer = type === 'T';
  return {
    byTransfer,
    iban: byTransfer && withIban,
    nib: byTransfer && !withIban,
    card: ['CC', 'CF', 'CP'].includes(type),
    /** Whether it has advances and displacements. */
    laterSteps: type !== 'A',
  };
}

/** From the earliest start to the latest end, each as its line holds it. */
export function periodOf(lines: readonly ExpenseLine[]): { start: unknown; end: unknown } {
  const inOrder = (dates: unknown[]) =>
    dates
      .filter((date) => readDate(date).isValid())
      .sort((one, other) => readDate(one).diff(readDate(other)));
  return {
    start: inOrder(lines.map((line) => line.dataInicio || line.data)).at(0),
    end: inOrder(lines.map((line) => line.dataFim || line.data)).at(-1),
  };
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
