import { added } from '../additions';
import { menuRows } from '../data/menu-rows';
import { Envelope, inLanguage, Raw, refusal, rest, type Call } from '../route';

function rowsOf(call: Call) {
  const rows = [...menuRows[call.org.code], ...added(call.org, 'menuRows').flat()];
  return rows.map((row) => ({ ...row, label: inLanguage(call, ...row.label) }));
}

/** Stands in for the organisation's intranet, to which its menu links. */
function intranetPage(call: Call) {
  const row = rowsOf(call).find(({ name }) => name === call.param('page'));
  if (!row) throw refusal('Página desconhecida.');
  const page = `<!doctype html><title>${row.label}</title><h1>${row.label}</h1><p>${call.org.name}`;
  return new Raw(page, 'text/html; charset=utf-8');
}

export const routes = [
  rest(
    'GET',
    'ui/:client/:source/:lang/vistas/vista/:app/tipo/M',
    (call) => new Envelope(1, rowsOf(call)),
  ),
  rest('GET', 'intranet/:page', intranetPage, { open: true }),
];
