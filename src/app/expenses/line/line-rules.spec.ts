import { readInvoiceCode } from './invoice-code';
import { lineRules, type LineSituation } from './line-rules';

const USUAL: LineSituation = {
  paymentType: 'T',
  hasContext: true,
  kind: 'DG',
  hasReport: true,
  isForeign: false,
  asksReasonExceeded: false,
};
const HEAD = 'upload contexto tipo';
const TAIL = 'centroCusto projeto motivo';
const PRICE = 'data quantidade dataBuy valor moeda cambio';

describe('lineRules', () => {
  // A field in brackets is shown but not in `checked`; one with a star is in `required`.
  it.each<[string, Partial<LineSituation>, string]>([
    [
      'no payment type yet',
      { paymentType: '', hasContext: false, kind: '', hasReport: false },
      'tipoPagamento',
    ],
    [
      'a first general line',
      { hasReport: false, asksReasonExceeded: true },
      `tipoPagamento ${HEAD} ${PRICE} numFatura nif divisao ${TAIL} motivoValorExcedido`,
    ],
    [
      'a shared meal',
      { type: { ADD_EMPLOYEES: 'S', ADD_GUESTS: 'S', VLD_NIF: 'M', VLD_NR_DOC: 'ND' } },
      `${HEAD} ${PRICE} nif* colaboradores guests ${TAIL}`,
    ],
    [
      'a toll',
      { type: { VLD_LICENSE_PLATE: 'S', VLD_NIF: 'ND', VLD_NR_DOC: 'M' } },
      `${HEAD} ${PRICE} (matricula) numFatura* ${TAIL}`,
    ],
    [
      'a taxi in pounds',
      { isForeign: true, type: { VLD_NIF: 'ND', VLD_NR_DOC: 'ND' } },
      `${HEAD} ${PRICE}* ${TAIL}`,
    ],
    [
      'what the organisation pays',
      { paymentType: 'A', isForeign: true, asksReasonExceeded: true, type: { VLD_NIF: 'M' } },
      `(upload) contexto tipo data quantidade dataBuy ${TAIL}`,
    ],
    [
      'typed kilometres',
      { kind: 'KM', type: { KM_TYPE: 'K' } },
      `${HEAD} data quantidadeKm itinerarioLivre (matricula) ${TAIL}`,
    ],
    [
      'an itinerary',
      { kind: 'KM', type: { KM_TYPE: 'I' } },
      `${HEAD} data itinerario matricula ${TAIL}`,
    ],
    [
      'an allowance',
      { kind: 'AC', type: { ADD_EMPLOYEES: 'S' } },
      `${HEAD} dataInicio dataFim horaInicio horaFim ${TAIL}`,
    ],
    ['a displacement', { kind: 'SD', type: { KM_TYPE: 'K' } }, 'upload contexto'],
    ['a travel', { kind: 'TRV' }, 'upload contexto'],
    [
      'a type left over from another payment type',
      { hasContext: false, kind: '', type: { KM_TYPE: 'K' } },
      'upload contexto',
    ],
  ])('gives the fields of %s', (_, situation, fields) => {
    const { shown, checked, required } = lineRules({ ...USUAL, ...situation });
    const marked = (Object.keys(shown) as typeof checked)
      .filter((key) => shown[key] || checked.includes(key))
      .map(
        (key) => (checked.includes(key) ? key : `(${key})`) + (required.includes(key) ? '*' : ''),
      );
    expect(marked.join(' ')).toBe(fields);
  });
});

describe('readInvoiceCode', () => {
  it.each([
    [
      'A:500000000*B:999*F:20260305*G:FT A:1/7*I1:PT*O:12.50',
      {
        nif: '500000000',
        data: '20260305',
        dataInicio: '20260305',
        numFatura: 'FT A:1/7',
        valor: '12.50',
      },
    ],
    ['FA:1*F:20260231*O:much', {}],
    ['https://example.pt', {}],
  ])('reads %s', (text, values) => expect(readInvoiceCode(text)).toEqual(values));
});
