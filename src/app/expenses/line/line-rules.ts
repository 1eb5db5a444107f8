import type { FieldKind } from '@framework/fields/field/field-kinds';
import type { ExpenseItemType, ExpenseKind, ExpensePaymentType } from '../expense-rows';

/** All that decides which fields a line has. */
export interface LineSituation {
  /** "" while none is known. */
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

/** What a kind and its types ask, how much of a row it takes, and the kind of a plain field. */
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
  /** Whether a plate that is not a registered vehicle's may be added. */
  takesTypedPlate: boolean;
}

export function lineRules(situation: LineSituation): LineRules {
  // A type whose field is gone may still be in the form.
  const type = (hasType(situation) && situation.type) || {};
  const shown = shownFields(situation, type);
  const required: LineField[] = [];
  if (shown.numFatura && type.VLD_NR_DOC === 'M') required.push('numFatura');
  if (shown.nif && type.VLD_NIF === 'M') required.push('nif');
  if (shown.cambio && situation.isForeign) required.push('cambio');
  const exempt = exemptFields(situation.kind, type.KM_TYPE);
  // The receipt of what the organisation has paid can be read here, but none can be added.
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

/** Fields that a type's flags may show, but that never hold back a line of this kind. */
function exemptFields(kind: ExpenseKind, kmType?: string): LineField[] {
  if (kind === 'DG' || kind === 'AC') {
    return ['itinerario', 'itinerarioLivre', 'matricula', 'quantidadeKm'];
  }
  return kind === 'KM' && kmType === 'K' ? ['matricula'] : [];
}
