import type { ConfigService } from '@core/config/config-service';
import { asText } from './texts';

export type DecimalSign = ',' | '.';

const CURRENCY = String.raw`(?:\p{Sc}|[A-Z]{3})?`;
const WRITTEN = new RegExp(String.raw`^([-+−]?)${CURRENCY}([\d.,]*\d[\d.,]*)${CURRENCY}$`, 'u');
const WHOLE = /^(\d*|\d{1,3}(\.\d{3})+|\d{1,3}(,\d{3})+)$/;
const PLAIN = /^-?(\d+\.?\d*|\.\d+)$/;

export const decimalSign = (config: ConfigService): DecimalSign =>
  config.getLanguage() === 'en' ? '.' : ',';

/**
 * One number as people write or copy it ("1.234,56 €"), with a point for its decimals and its digits
 * as they were typed. The last separator is the decimal one. Nothing where that could be wrong:
 * "1.234" is a thousand to those whose own decimal sign is the comma.
 */
export function readTyped(text: string, own: DecimalSign): string | undefined {
  const [, sign, digits] = WRITTEN.exec(text.replace(/\s/g, '')) ?? [];
  if (!digits) return undefined;
  const separators = digits.replace(/\d/g, '');
  const last = separators.at(-1) ?? own;
  const onlyGroups = separators.length > 1 && !separators.replaceAll(last, '');
  const at = onlyGroups || !separators ? digits.length : digits.lastIndexOf(last);
  const [whole, decimals] = [digits.slice(0, at), digits.slice(at + 1)];
  const mayGroup =
    separators.length === 1 && last !== own && /^[1-9]\d{0,2}[.,]\d{3}$/.test(digits);
  if (mayGroup || !WHOLE.test(whole) || (!onlyGroups && whole.includes(last))) return undefined;
  const number = (whole.replace(/[.,]/g, '') || '0') + (decimals && `.${decimals}`);
  return (sign && sign !== '+' ? '-' : '') + number;
}

/** A number as its box shows it. What is no plain number stays as it came. */
export function shownNumber(value: unknown, own: DecimalSign): string {
  const text = asText(value);
  return PLAIN.test(text) ? text.replace('.', own) : text;
}
