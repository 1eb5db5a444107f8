import type { ConfigService } from '@core/config/config-service';
import { asText } from './texts';

export type DecimalSign = ',' | '.';

const CURRENCY = String.raw`(?:\p{Sc}|[A-Z]{3})`;
const DIGITS = String.raw`\d(?:[\d.,\s]*[\d.,])?|[.,]\d+`;
const WRITTEN = new RegExp(
  String.raw`^([-+−]?)\s*(?:${CURRENCY}\s*)?(${DIGITS})(?:\s*${CURRENCY})?$`,
  'u',
);
const BLANKS_GROUP = /^\d{1,3}(\s\d{3})+([.,]\d*)?$/;
const WHOLE = /^(\d*|\d{1,3}(\.\d{3})+|\d{1,3}(,\d{3})+)$/;
const PLAIN = /^-?\d+\.?\d*$/;
/** A separator before three digits, which may be a thousands group or decimals, as in "1.234". */
const UNCLEAR = /^([1-9]\d{0,2})[.,](\d{3})$/;

export const decimalSign = (config: ConfigService): DecimalSign =>
  config.getLanguage() === 'en' ? '.' : ',';

/**
 * Reads a number as people type or paste it, such as "1.234,56 €". Returns the typed digits with a
 * decimal point: "1234.56". Takes the last separator for the decimal one, but reads "1.234.567" as
 * a whole number. Returns `undefined` if the text is unclear or no number.
 */
export function readTyped(text: string): string | undefined {
  const [minus, digits] = partsOf(text);
  if (UNCLEAR.test(digits)) return undefined;
  if (/\s/.test(digits) && !BLANKS_GROUP.test(digits)) return undefined;
  const number = readDigits(digits.replace(/\s/g, ''));
  return number && minus + number;
}

/** The control's error for a text that can't be read as a number. */
export function numberError(text: string, own: DecimalSign): Record<string, unknown> {
  const [, whole, rest] = UNCLEAR.exec(partsOf(text)[1]) ?? [];
  if (!whole) return { number: true };
  // "1,234" may mean 1234 or 1.234, so the message shows a clear way to write each.
  const ways = [`${whole}${rest}`, `${whole}${own}${rest}0`];
  return { numberUnclear: { ways: ways.join(own === '.' ? ' or ' : ' ou ') } };
}

/**
 * A number as its field shows it, with the decimal sign `own`. Servers may write ".5" or ",5", so
 * that gets a zero. Any other text stays unchanged.
 */
export function shownNumber(value: unknown, own: DecimalSign): string {
  const text = asText(value).replace(/^-?(?=[.,]\d+$)/, '$&0');
  return PLAIN.test(text) ? text.replace('.', own) : text;
}

/** "-" for a negative number, and the digits with their separators. */
function partsOf(text: string): [string, string] {
  const [, sign = '', digits = ''] = WRITTEN.exec(text.trim()) ?? [];
  return [sign && sign !== '+' ? '-' : '', digits];
}

function readDigits(digits: string): string | undefined {
  if (!digits) return undefined;
  const separators = digits.replace(/\d/g, '');
  const last = separators.at(-1) ?? '';
  const onlyGroups = separators.length > 1 && !separators.replaceAll(last, '');
  const at = onlyGroups || !last ? digits.length : digits.lastIndexOf(last);
  const [whole, decimals] = [digits.slice(0, at), digits.slice(at + 1)];
  if (!WHOLE.test(whole) || (last && !onlyGroups && whole.includes(last))) return undefined;
  return (whole.replace(/[.,]/g, '') || '0') + (decimals && `.${decimals}`);
}
