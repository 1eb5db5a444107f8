import { fieldOverridesOf, messageOverridesOf } from '../data/field-rules';
import { Envelope, procedure, rest, type Call } from '../route';

const MODES = ['view', 'edit', 'insert'] as const;

function fieldRules(call: Call, viewName: string) {
  const employee = call.list('parr_values')[call.list('parr_names').indexOf('pv_cad_nre')];
  const maps: Record<string, Record<string, object>> = { view: {}, edit: {}, insert: {} };
  for (const [key, override] of Object.entries(fieldOverridesOf(call.org)[viewName] ?? {})) {
    const { label, helpText, modes = MODES, employees, ...settings } = override;
    if (employees && !employees.includes(employee)) continue;
    // List every key in `view`. The client ignores a new key that is missing there, and all rules if
    // `view` is empty.
    maps['view'][key] = {};
    for (const mode of modes) {
      maps[mode][key] = { ...settings, label: label?.[call.lang], helpText: helpText?.[call.lang] };
    }
  }
  return maps;
}

function messages({ org, lang }: Call) {
  const list = messageOverridesOf(org).map((entry) => ({
    ...entry,
    errorMessage: entry.errorMessage[lang],
  }));
  return new Envelope(1, list);
}

// Open without a session, since the sign-in page loads its texts from here too.
const open = { open: true };

export const routes = [
  procedure(
    'fw_ui_json.get_specs_json',
    (call) => fieldRules(call, call.param('pv_form_group')),
    open,
  ),
  rest(
    'GET',
    'fw/:client/:source/:lang/uiSpecs/:view',
    (call) => fieldRules(call, call.param('view')),
    open,
  ),
  procedure('fw_ui_json.get_validators_json', messages, open),
  rest('GET', 'fw/:client/:source/:lang/validators', messages, open),
];
