import { domainsOf, type DomainEntry } from '../data/domains';
import { Envelope, inLanguage, procedure, refusal, rest, type Call } from '../route';

const FAMILY = 'domains/:client/:source/:lang';
const VALUES = `${FAMILY}/domain/:name/values/value`;

function read(call: Call, name = call.param('name')) {
  const entries = domainsOf(call.org).get(name) ?? [];
  return {
    values: entries.map(({ pt, en, ...entry }) => ({
      ...entry,
      meaning: inLanguage(call, pt, en),
    })),
  };
}

function add(call: Call) {
  const entries = entriesToChange(call);
  const value = String(call.body['value'] ?? '');
  if (!value || entries.some((entry) => entry.value === value)) {
    throw refusal(inLanguage(call, 'Código em falta ou repetido.', 'Missing or repeated code.'));
  }
  const id = String([...domainsOf(call.org).values()].flat().length + 1);
  const meaning = String(call.body['meaning'] ?? '');
  const entry = { id, value, pt: meaning, en: meaning, enabled: 'S' };
  entries.push(entry);
  return write(call, entry);
}

function change(call: Call) {
  const entry = entriesToChange(call).find(({ id }) => id === call.param('id'));
  if (!entry) throw refusal(inLanguage(call, 'Valor desconhecido.', 'Unknown value.'));
  return write(call, entry);
}

function write(call: Call, entry: DomainEntry) {
  entry[call.lang] = String(call.body['meaning'] ?? '');
  entry.enabled = call.body['enabled'] === 'S' ? 'S' : 'N';
  return new Envelope(1, [inLanguage(call, 'Valor gravado.', 'Value saved.')], entry.id);
}

function entriesToChange(call: Call): DomainEntry[] {
  requireAdministrator(call);
  const entries = domainsOf(call.org).get(call.param('name'));
  if (!entries) throw refusal(inLanguage(call, 'Domínio desconhecido.', 'Unknown domain.'));
  return entries;
}

export function requireAdministrator(call: Call): void {
  if (call.user.rights.includes('VORMI_SUPER_USER')) return;
  throw refusal(inLanguage(call, 'Sem permissão para esta alteração.', 'You may not change this.'));
}

export const routes = [
  rest('GET', `${FAMILY}/domain/:name`, read),
  procedure('vormi_domains_json.get_domain_values', (call) =>
    read(call, call.param('pv_domain_name')),
  ),
  rest('POST', VALUES, add),
  rest('PUT', `${VALUES}/:id`, change),
  // This server has no cache to clear.
  rest('DELETE', `${FAMILY}/cleanCache`, requireAdministrator),
];
