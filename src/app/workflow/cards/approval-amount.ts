import { formatNumber } from '@angular/common';
import { readAmount } from '@framework/values/money';
import { asText } from '@framework/values/texts';

/**
 * Formats an amount as "1 234,50", with a third decimal if it has one. A text that is no amount is
 * returned unchanged.
 */
export function approvalAmount(amount: unknown): string {
  const text = asText(amount);
  // If there's a decimal comma, a point can only be a thousands separator.
  const number = readAmount(text.includes(',') ? text.replace(/[.\s]/g, '') : text);
  return number === undefined ? text : formatNumber(number, 'pt-PT', '1.2');
}
