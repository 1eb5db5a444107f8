import { perOrganisation } from '../organisation';
import { Envelope, inLanguage, refusal, rest, type Call } from '../route';

type Report = Record<string, unknown> & { id: number };

const store = perOrganisation(() => ({ lastId: 76, reports: [] as Report[] }));

function keep({ org, body }: Call) {
  const id = ++store(org).lastId;
  store(org).reports.push({ ...body, id });
  return new Envelope(1, [], id);
}

function remove(call: Call, isMeant: (report: Report) => boolean) {
  if (!call.user.rights.includes('FW_UI_ERRORS_ACCESS')) {
    throw refusal(inLanguage(call, 'Não tem acesso aos erros.', 'You have no access to errors.'));
  }
  const stored = store(call.org);
  stored.reports = stored.reports.filter((report) => !isMeant(report));
}

const REPORTS = 'errors/:client/:source/:lang';

export const routes = [
  // Open: an error may well come after the sign-out.
  rest('POST', `${REPORTS}/value`, keep, { open: true }),
  rest('POST', REPORTS, (call) =>
    remove(call, ({ id }) => [call.body['ids']].flat().map(Number).includes(id)),
  ),
  rest('DELETE', REPORTS, (call) =>
    remove(call, ({ id, type }) =>
      call.param('type') ? type === call.param('type') : id === Number(call.param('id')),
    ),
  ),
];
