import type { FieldKind } from '@framework/fields/field/field-kinds';
import type { ExpenseItemType, ExpenseKind, ExpensePaymentType } from '../expense-rows';

/** What decides which fields a line has, besides the organisation's field rules. */
export interface LineSituation {
  /** "" until it's known. */
  paymentType: ExpensePaymentType;
  hasContext: boolean;
  kind: ExpenseKind;
  type?: Partial<ExpenseItemType>;
  hasReport: boolean;
  /** Whether the price is in another currency than the employee's. */
  isForeign: boolean;
  asksReasonExceeded: boolean;
}

function shownFields(situation: LineSituation, type: Partial<ExpenseItemType>) {
  const { paymentType, kind, hasReport, asksReasonExceeded } = situation;
  const [general, mileage, allowance] = [kind === 'DG', kind === 'KM', kind === 'AC'];
  const detailed = general || mileage || allowance;
  const priced = general && paymentType !== 'A';
  return {
    tipoPagamento: !hasReport,
    upload: !!paymentType,
    contexto: !!paymentType,
    tipo: hasType(situation),
    data: general || mileage,
    quantidade: general,
    dataInicio: allowance,
    dataFim: allowance,
    dataBuy: general,
    horaInicio: allowance,
    horaFim: allowance,
    quantidadeKm: type.KM_TYPE === 'K',
    valor: priced,
    moeda: priced,
    cambio: priced,
    itinerario: type.KM_TYPE === 'I',
    itinerarioLivre: type.KM_TYPE === 'K',
    matricula: type.VLD_LICENSE_PLATE === 'S' || mileage,
    numFatura: priced && type.VLD_NR_DOC !== 'ND',
    nif: priced && type.VLD_NIF !== 'ND',
    colaboradores: general && type.ADD_EMPLOYEES === 'S',
    guests: detailed && type.ADD_GUESTS === 'S',
    divisao: detailed && !hasReport,
    centroCusto: detailed,
    projeto: detailed,
    motivo: detailed,
    motivoValorExcedido: priced && asksReasonExceeded,
  };
}

export type LineField = keyof ReturnType<typeof shownFields>;

/**
 * The detail fields of an expense, in their order: the key, the CSS classes for the width, and the
 * type of field if it's a plain one.
 */
export const DETAILS: [key: LineField, width: string, type?: FieldKind][] = [
  ['quantidade', 'third small', 'number'],
  ['dataInicio', 'half'],
  ['dataFim', 'half'],
  ['dataBuy', 'third'],
  ['horaInicio', 'half small', 'time'],
  ['horaFim', 'half small', 'time'],
  ['quantidadeKm', 'third', 'number'],
  ['valor', 'third small first', 'number'],
  ['moeda', 'third small'],
  ['cambio', 'third', 'number'],
  ['itinerario', 'third'],
  ['itinerarioLivre', '', 'text'],
  ['matricula', ''],
  ['numFatura', 'half first', 'text'],
  ['nif', 'half'],
  ['colaboradores', ''],
  ['guests', '', 'textarea'],
  ['divisao', ''],
  ['centroCusto', 'half first'],
  ['projeto', 'half'],
  ['motivo', '', 'textarea'],
  ['motivoValorExcedido', ''],
];

export interface LineRules {
  shown: Record<LineField, boolean>;
  /** Required by the expense type or the currency, whatever the view says. */
  required: LineField[];
  /** The fields that must be valid before the line can be saved. */
  checked: LineField[];
  scansInvoice: boolean;
  /** Whether the user may type a licence plate that isn't a registered vehicle's. */
  takesTypedPlate: boolean;
}

export function lineRules(situation: LineSituation): LineRules {
  // Ignore the type if its field is hidden by now: the form may still contain it.
  const type = (hasType(situation) && situation.type) || {};
  const shown = shownFields(situation, type);
  const required: LineField[] = [];
  if (shown.numFatura && type.VLD_NR_DOC === 'M') required.push('numFatura');
  if (shown.nif && type.VLD_NIF === 'M') required.push('nif');
  if (shown.cambio && situation.isForeign) required.push('cambio');
  const exempt = exemptFields(situation.kind, type.KM_TYPE);
  // If the organisation has paid, the receipt can be viewed but not added, so it can't be required.
  if (situation.paymentType === 'A') exempt.push('upload');
  const keys = Object.keys(shown) as LineField[];
  return {
    shown,
    required,
    checked: keys.filter((key) => shown[key] && !exempt.includes(key)),
    scansInvoice: !!situation.paymentType && situation.kind === 'DG',
    takesTypedPlate: !type.NEEDS_VEHICLE || type.NEEDS_VEHICLE === 'N',
  };
}

function hasType({ hasContext, kind }: LineSituation): boolean {
  return hasContext && kind !== 'SD' && kind !== 'TRV';
}

/** Fields that the expense type may show, but that may stay empty in this kind of expense. */
function exemptFields(kind: ExpenseKind, kmType?: string): LineField[] {
  if (kind === 'DG' || kind === 'AC') {
    return ['itinerario', 'itinerarioLivre', 'matricula', 'quantidadeKm'];
  }
  return kind === 'KM' && kmType === 'K' ? ['matricula'] : [];
}
