import type { Model, Outcome, Process } from '../../approvals';
import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import { inLanguage, type Call, type Text } from '../../route';
import { asAmount, byId, inMask, nameOf } from './answers';
import { GROUPS } from './catalogue';

export type ApprovalState = 'PEN' | Outcome;

/** Cash that is asked for ahead of expenses, by itself or as part of a travel. */
export interface Advance {
  id: string;
  employee: Person;
  type: string;
  value: number;
  currency: string;
  division: string;
  start: string;
  end: string;
  reason: string;
  nib: string;
  iban: string;
  bic: string;
  country: string;
  allowance: string;
  status: ApprovalState;
  process?: Process<object>;
}

export const APPROVAL_STATES: Record<ApprovalState, Text> = {
  PEN: ['Por aprovar', 'Awaiting approval'],
  APR: ['Aprovado', 'Approved'],
  REJ: ['Rejeitado', 'Rejected'],
  CAN: ['Anulado', 'Withdrawn'],
};

export const advancesOf = perOrganisation(() => {
  let lastId = 60;
  return { all: [] as Advance[], nextId: () => String(++lastId) };
});

/** Creates an advance, but doesn't add it to the organisation's list. */
export function newAdvance(org: Organisation, employee: Person, more: Partial<Advance>): Advance {
  return {
    ...{ type: '5', value: 0, currency: '44', division: '10', start: '', end: '', reason: '' },
    ...{ nib: '', iban: '', bic: '', country: '', allowance: '' },
    id: more.id ?? advancesOf(org).nextId(),
    employee,
    status: 'PEN',
    ...more,
  };
}

function takeOutcome(org: Organisation, { change, status }: Process<object>): void {
  const advance = byId(advancesOf(org).all, change.ID);
  if (advance && status) advance.status = status;
}

export const ADVANCE_MODEL: Model<object> = {
  id: 61,
  code: 'PAY_PRO_EXP_ADVANCEMENT',
  name: ['Adiantamentos', 'Advances'],
  apply: takeOutcome,
  reject: takeOutcome,
  cancel: takeOutcome,
};

export const advanceReference = ({ id }: Advance) => `A-${id}`;

export function advanceRow(call: Call, advance: Advance) {
  const { id, status } = advance;
  return {
    ID: id,
    REFERENCE: advanceReference(advance),
    ID_EXP_ITEMS: advance.type,
    VALUE: asAmount(advance.value),
    CURRENCY: advance.currency,
    DIVISION: advance.division,
    DIVISION_DESC: nameOf(call, byId(GROUPS, advance.division)),
    DATE_ADV: inMask(call, advance.start),
    DATE_ADV_END: inMask(call, advance.end),
    STATUS_MEANING: inLanguage(call, ...APPROVAL_STATES[status]),
    WFM_STATUS: status,
    WFM_INS_MDL_ID: String(advance.process?.id ?? ''),
    HEADERLINK: status === 'APR' ? `despesas/adiantamentos/${id}/comprovativo` : '',
    REPORTLINK: `despesas/adiantamentos/${id}/pedido`,
    PAY_DOC_MIMETYPE: 'application/pdf',
    OBS: advance.reason,
    NIB: advance.nib,
    IBAN: advance.iban,
    BIC_SWIFT: advance.bic,
    ID_COUNTRY: advance.country,
    EXP_PARAM_ITEM_ID: advance.allowance,
  };
}
