import type { Additions } from '../../additions';
import { COUNTRIES } from '../../data/places';
import { asListed, employeeOf } from '../../params';
import { procedure, procedures, refuse, type Call } from '../../route';
import { bankOf, byId, described, expenseSettingsOf, lookUp, nameOf } from './answers';
import {
  ADVANCE_TYPES,
  CARDS,
  CONTEXTS,
  CURRENCIES,
  EURO,
  FAVOURITES,
  GROUP_TYPES,
  GROUPS,
  ITEMS,
  ITINERARIES,
  PAYMENT_TYPES,
  USUAL_FLAGS,
  VEHICLES,
  ZONES,
} from './catalogue';

/** The default division and cost centre of everybody's expenses. */
export const USUAL_GROUPS = { division: GROUPS[0], costCentre: GROUPS[2] };

function configuration(call: Call) {
  return {
    ...bankOf(call.org, employeeOf(call)),
    ...expenseSettingsOf(call.org),
    user_div: described(call, USUAL_GROUPS.division),
    user_cc: described(call, USUAL_GROUPS.costCentre),
    user_currency: { id: EURO.id, description: EURO.code },
    div_type: GROUP_TYPES.division,
    cc_type: GROUP_TYPES.costCentre,
    prj_type: GROUP_TYPES.project,
    user_last_country: { id_country: '1', id_zone: '9' },
  };
}

/** Only general expenses ("DG") can be paid by card. */
function contextsFor(call: Call) {
  const byCard = /^C[CFP]$/.test(call.param('pv_payment_type'));
  return CONTEXTS.filter(({ kind }) => !byCard || kind === 'DG');
}

function favourites(call: Call) {
  const used = ITEMS.filter(({ id }) => FAVOURITES[employeeOf(call).login]?.includes(id));
  return contextsFor(call).flatMap((context) => {
    const items = used.filter((item) => item.context === context.id);
    if (!items.length) return [];
    const listed = asListed(items.map((item) => described(call, item)));
    return [{ ...described(call, context), tp_expense: context.kind, items: listed }];
  });
}

export const routes = [
  ...procedures('pay_exp_json', {
    get_configs_app: (call) => ({ configs: configuration(call) }),
    get_param_items_by_ctx_type: (call) => ({
      items: ADVANCE_TYPES.map((type) => ({ ...described(call, type), ask_nib: type.askNib })),
    }),
    get_user_contexts: (call) => ({ favorites: asListed(favourites(call)) }),
    get_user_contexts_ac: (call) => {
      const kind = call.param('pv_tp_exp');
      const rows = contextsFor(call)
        .filter((row) => !kind || row.kind === kind)
        .map((row) => ({ CTXT_ID: row.id, DESCRIPTION: nameOf(call, row), TP_EXPENSE: row.kind }));
      return { CTXT: asListed(lookUp(call, rows, ['CTXT_ID', 'DESCRIPTION'])) };
    },
    get_user_contexts_items_ac: (call) => {
      const rows = ITEMS.filter(({ context }) => context === call.param('pv_param_ctxt')).map(
        (row) => ({ ID: row.id, DESCRIPTION: nameOf(call, row), ...USUAL_FLAGS, ...row.flags }),
      );
      return { ITEMS_CTXT: asListed(lookUp(call, rows, ['ID', 'DESCRIPTION'])) };
    },
    get_exp_itineraries_ac: (call) => {
      const rows = ITINERARIES.map((row) => ({
        ID: row.id,
        VALUE: nameOf(call, row),
        KMS: String(row.kms).replace('.', ','),
      }));
      return { ITINERARIES: asListed(lookUp(call, rows, ['ID', 'VALUE'])) };
    },
    get_vehicles_ac: (call) => {
      const rows = VEHICLES.filter(({ owner }) => owner === employeeOf(call).login).map(
        ({ id, plate, brand, type }) => ({ ID: id, PLATE: plate, BRAND: brand, TYPE: type }),
      );
      return { VEHICLES: asListed(lookUp(call, rows, ['ID', 'PLATE'])) };
    },
    get_emps_add_expenses: (call) => {
      const rows = call.org.people
        .filter((person) => person !== employeeOf(call))
        .map(({ code, name }) => ({ CAD_NRE: code, NOME_ABRV: name }));
      const found = lookUp(call, rows, ['CAD_NRE', 'NOME_ABRV'], call.param('pv_nre_guest'));
      return { EXP_EMPS: asListed(found) };
    },
    get_zones_ac: (call) => {
      const country = call.param('pv_country_id');
      const rows = ZONES.filter((zone) => !country || zone.country === country).map((zone) =>
        described(call, zone),
      );
      return { ZONES: asListed(lookUp(call, rows, ['id', 'description'])) };
    },
    get_exchange_rate: (call) => {
      const currency = byId(CURRENCIES, call.param('pv_currency_org'));
      if (!currency) return refuse(call, 'A moeda não existe.', 'There is no such currency.');
      return { exchange_rate: String(currency.rate) };
    },
  }),
  ...procedures('pay_exp_param_json', {
    get_payment_type_ac: (call) => {
      const rows = PAYMENT_TYPES.map((row) => ({
        ID: row.id,
        DESCRIPTION: nameOf(call, row),
        TYPE: row.type,
      }));
      const found = lookUp(call, rows, ['TYPE', 'DESCRIPTION'], call.param('pv_type'));
      return { PAYMENT_TYPE: asListed(found) };
    },
    get_param_itms_ac: (call) => {
      const country = call.param('pv_sc_country_id');
      const ids = country ? [country === '1' ? '51' : '52'] : ['51', '52'];
      const rows = ids.map((ID) => ({ ID, VALUE: nameOf(call, byId(ITEMS, ID)) }));
      return { EXP_ITM_AC: asListed(lookUp(call, rows, ['ID', 'VALUE'])) };
    },
  }),
  ...procedures('sc_json', {
    get_currencies: () => ({ currencies: CURRENCIES.map(({ id, code }) => ({ id, code })) }),
    get_sc_countries_ac: (call) => {
      const rows = COUNTRIES.map((row) => ({
        ID: row.id,
        NAME: row[call.lang],
        ALPHA_2: row.code,
      }));
      return { PAISES: asListed(lookUp(call, rows, ['ID', 'NAME'])) };
    },
  }),
  procedure('struct_json.get_struct_groups_in_type', (call) => {
    const parent = call.param('pv_group_father_id');
    const rows = GROUPS.filter(({ type }) => type === call.param('pv_group_type_id'))
      .filter((group) => !parent || group.parent === parent)
      .map((group) => described(call, group));
    return { groups: asListed(lookUp(call, rows, ['id', 'description'])) };
  }),
  procedure('pay_exp_cards_json.get_expenses_cards', (call) => {
    const rows = CARDS.filter(({ owner }) => owner === employeeOf(call).login)
      .filter(({ type }) => type === call.param('pv_card_type'))
      .map(({ id, number }) => ({ ID: id, CARD_NR: number }));
    return { Cards: asListed(lookUp(call, rows, ['ID', 'CARD_NR'])) };
  }),
];

export const additions: Additions = () => ({
  domains: {
    PAY_EXP_REASON_EXCEEDED: [
      ['CLI', 'Com clientes', 'With customers'],
      ['ALT', 'Sem alternativa', 'No alternative'],
      ['AUT', 'Autorizado pela chefia', 'Allowed by the manager'],
    ],
  },
});
