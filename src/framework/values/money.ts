import { asText } from './texts';

const LOCALE = 'pt-PT';
const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)$/;

/** A server's "12,5" as a number box takes it: "12.5". Nothing is "". */
export const withPoint = (amount: unknown): string => asText(amount).replace(',', '.');

/** A number, or a text with a decimal comma or point. Nothing for anything else. */
export function readAmount(amount: unknown): number | undefined {
  const text = withPoint(amount).trim();
  return DECIMAL.test(text) ? Number(text) : undefined;
}

/**
 * An exchange rate as it goes out. One that the server gave goes back to the letter. A typed one has
 * the decimal sign of the rate that the server gave last, or a point where that tells none.
 */
export function rateToSend(rate: unknown, given: readonly string[]): string {
  const text = asText(rate);
  if (given.includes(text)) return text;
  const last = given.findLast((it) => readAmount(it));
  return text.replace(/[.,]/, last?.includes(',') ? ',' : '.');
}

/**
 * "1234,50 €". What is no amount stays as it came, and a code that names no currency follows the
 * number as it is.
 */
export function formatMoney(amount: unknown, currencyCode?: unknown): string {
  const number = readAmount(amount);
  if (number === undefined) return asText(amount);
  const currency = asText(currencyCode).trim();
  if (/^[a-z]{3}$/i.test(currency)) {
    return new Intl.NumberFormat(LOCALE, { style: 'currency', currency }).format(number);
  }
  const plain = new Intl.NumberFormat(LOCALE, { minimumFractionDigits: 2 }).format(number);
  return `${plain} ${currency}`.trim();
}
