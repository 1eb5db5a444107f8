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
const PLAIN = /^-?(\d+\.?\d*|\.\d+)$/;
/** One separator, before what may be a group of three digits or three decimals. */
const UNCLEAR = /^([1-9]\d{0,2})[.,](\d{3})$/;

export const decimalSign = (config: ConfigService): DecimalSign =>
  config.getLanguage() === 'en' ? '.' : ',';

/**
 * One number as people write or copy it ("1.234,56 €"), with a point for its decimals and its digits
 * as they were typed. The last separator is the decimal one. Nothing where that could be wrong.
 */
export function readTyped(text: string): string | undefined {
  const [minus, digits] = partsOf(text);
  if (UNCLEAR.test(digits)) return undefined;
  if (/\s/.test(digits) && !BLANKS_GROUP.test(digits)) return undefined;
  const number = readDigits(digits.replace(/\s/g, ''));
  return number && minus + number;
}

/** Why the text is no number, as a control's error. */
export function numberError(text: string, own: DecimalSign): Record<string, unknown> {
  const [, whole, rest] = UNCLEAR.exec(partsOf(text)[1]) ?? [];
  if (!whole) return { number: true };
  // "1,234" is a thousand to some, and a little more than one to others.
  const ways = [`${whole}${rest}`, `${whole}${own}${rest}0`];
  return { numberUnclear: { ways: ways.join(own === '.' ? ' or ' : ' ou ') } };
}

/** A number as its box shows it. What is no plain number stays as it came. */
export function shownNumber(value: unknown, own: DecimalSign): string {
  const text = asText(value);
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
