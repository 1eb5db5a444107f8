import { readAmount } from '@framework/values/money';
import { readInMask } from '@framework/values/read-date';

/**
 * Reads the QR code of a Portuguese invoice ("A:500000000*F:20260305*…") into values for the
 * expense form, by field key. Missing values and invalid dates or amounts are left out.
 */
export function readInvoiceCode(text: string): Record<string, string> {
  const fields = new Map(
    text.split('*').map((field) => {
      // An invoice's number may have colons of its own.
      const [code, ...value] = field.split(':');
      return [code.trim(), value.join(':').trim()];
    }),
  );
  const [date = '', total = ''] = [fields.get('F'), fields.get('O')];
  const day = readInMask(date, 'YYYYMMDD').isValid() ? date : '';
  const values = {
    nif: fields.get('A') ?? '',
    data: day,
    dataInicio: day,
    numFatura: fields.get('G') ?? '',
    valor: readAmount(total) === undefined ? '' : total,
  };
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value));
}
