import { gridSources, procedureQuery, restQuery, runQuery, shown } from '../../grid-query';
import { refuse, rest, type Call } from '../../route';
import { workbook } from '../../workbook';

/** Finds the grid by its address in `pv_end_point`. That address is never fetched. */
function tableAt(call: Call) {
  const [address, query] = call.param('pv_end_point').split('?');
  const path = address.startsWith(call.address) ? address.slice(call.address.length) : '';
  const found = [...gridSources].find(([pattern]) => pattern.test(path.replace(/^api\//, '')));
  if (!found || call.param('pv_inst_sigla').toLowerCase() !== call.org.code) {
    throw refuse(call, 'Esta lista não pode ser exportada.', 'This list cannot be exported.');
  }
  const employee = call.body['pv_cad_nre'] ?? new URLSearchParams(query).get('pv_cad_nre');
  return found[1](call, String(employee ?? ''));
}

function exportRows(call: Call) {
  const { body } = call;
  const table = tableAt(call);
  const query = 'filters' in body ? restQuery(body) : procedureQuery((name) => body[name]);
  const columns = Object.entries((body['definitions'] ?? {}) as Record<string, { name?: string }>);
  return workbook({
    titles: columns.map(([prop, column]) => String(column?.name ?? prop)),
    rows: runQuery(call, table, query).map((row) =>
      columns.map(([prop]) =>
        table.types?.[prop] === 'date' ? shown(call, table, prop, row[prop]) : row[prop],
      ),
    ),
  });
}

// A client without `xlsxApi` in its configuration sends the request to "/xlsx" on this host.
export const routes = [rest('POST', 'xlsx/', exportRows), rest('POST', 'xlsx', exportRows)];
