import { formatNumber } from '@angular/common';
import { readAmount } from '@framework/values/money';
import { asText } from '@framework/values/texts';

/** "1 234,50", with a third decimal where there is one. What is no amount stays as it came. */
export function approvalAmount(amount: unknown): string {
  const text = asText(amount);
  // Beside a decimal comma a point can only group thousands.
  const number = readAmount(text.includes(',') ? text.replace(/[.\s]/g, '') : text);
  return number === undefined ? text : formatNumber(number, 'pt-PT', '1.2');
}
