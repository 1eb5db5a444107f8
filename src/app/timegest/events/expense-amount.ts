import { asText } from '@framework/values/texts';

/** The amount with its currency, formatted as money if that is possible. */
export function amountText(businessData: Record<string, unknown> = {}): string {
  const [amount, currency] = [businessData['Amount'], businessData['Currency']].map(asText);
  const value = Number(amount.replace(',', '.'));
  if (!amount || !currency) return amount;
  // `Intl` throws at a code that is not three letters.
  if (Number.isNaN(value) || !/^[a-z]{3}$/i.test(currency)) return `${amount} ${currency}`;
  return new Intl.NumberFormat('pt-PT', { style: 'currency', currency }).format(value);
}
