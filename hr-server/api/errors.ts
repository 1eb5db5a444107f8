import type { Additions } from '../additions';
import { sampleReports, timeStamp } from '../data/error-reports';
import { gridSources, restRows, type GridRow } from '../grid-query';
import { perOrganisation } from '../organisation';
import { Envelope, refuse, rest, type Call } from '../route';

const RIGHT = 'FW_UI_ERRORS_ACCESS';
const LAST_SAMPLE = 76;

const store = perOrganisation(() => ({ lastId: LAST_SAMPLE, reports: sampleReports(LAST_SAMPLE) }));

function keep({ org, body, param }: Call) {
  const id = ++store(org).lastId;
  const text = (key: string) => String(body[key] ?? '');
  store(org).reports.push({
    ...Object.fromEntries(
      ['message', 'type', 'origin', 'location', 'app', 'schema'].map((key) => [key, text(key)]),
    ),
    id,
    error_stack: text('stack'),
    user_agent: text('agent'),
    login_id: text('user'),
    created_date: timeStamp(new Date()),
    locale: param('lang'),
    source: param('source'),
  });
  return new Envelope(1, [], id);
}

function storeFor(call: Call) {
  if (call.user.rights.includes(RIGHT)) return store(call.org);
  throw refuse(call, 'Não tem acesso aos erros.', 'You have no access to errors.');
}

function remove(call: Call, isMeant: (report: GridRow) => boolean) {
  const stored = storeFor(call);
  stored.reports = stored.reports.filter((report) => !isMeant(report));
}

const newestFirst = (call: Call) => ({ rows: [...storeFor(call).reports].reverse() });

const REPORTS = 'errors/:client/:source/:lang';
const rows = rest('POST', `${REPORTS}/grid`, (call) => restRows(call, newestFirst(call)));
gridSources.set(rows.pattern, newestFirst);

export const routes = [
  // Open without a session, since errors may also be reported after the sign-out.
  rest('POST', `${REPORTS}/value`, keep, { open: true }),
  rows,
  rest('POST', REPORTS, (call) =>
    remove(call, ({ id }) => [call.body['ids']].flat().map(Number).includes(Number(id))),
  ),
  rest('DELETE', REPORTS, (call) =>
    remove(call, ({ id, type }) =>
      call.param('type') ? type === call.param('type') : id === Number(call.param('id')),
    ),
  ),
];

export const additions: Additions = () => ({
  rights: { [RIGHT]: ({ login }) => login === 'alice' },
});
