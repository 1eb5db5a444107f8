import { asText } from './texts';

const LOCALE = 'pt-PT';
const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)$/;

/** Turns a server's "12,5" into "12.5", as number inputs need it, and `undefined` into "". */
export const withPoint = (amount: unknown): string => asText(amount).replace(',', '.');

/** Reads a number, or a text with a decimal comma or point. Otherwise returns `undefined`. */
export function readAmount(amount: unknown): number | undefined {
  const text = withPoint(amount).trim();
  return DECIMAL.test(text) ? Number(text) : undefined;
}

/**
 * The exchange rate to send. If it's one of those that the server has `given`, it's sent unchanged.
 * If the user has typed it, it gets the decimal sign of the last given one, or a point if there's
 * none.
 */
export function rateToSend(rate: unknown, given: readonly string[]): string {
  const text = asText(rate);
  if (given.includes(text)) return text;
  const last = given.findLast((it) => readAmount(it));
  return text.replace(/[.,]/, last?.includes(',') ? ',' : '.');
}

/**
 * Formats an amount, such as "1234,50 €". Returns a text that is no amount unchanged. If the code
 * is no currency code, it follows the number as it is.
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
