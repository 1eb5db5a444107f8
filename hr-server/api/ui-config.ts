import { added } from '../additions';
import { appConfigs } from '../data/ui-configs';
import { procedure, Raw, refusal, rest, type Call } from '../route';

function uiConfig({ org, address, kind }: Call, client: string, app: string) {
  const config = client === org.code && appConfigs(org).get(app);
  if (!config) throw refusal('Cliente ou aplicação desconhecidos.');
  // A "node" server sends no `api`, as all its paths are below `server`.
  const api = kind === 'oracle' ? `${address}api/` : undefined;
  // The spreadsheet service reaches this server at these addresses. Some installations have none.
  const internal = org.code === 'acme' && { internalServer: address, internalApi: api };
  const paths = added(org, 'uiAddresses').flatMap((some) => Object.entries(some));
  const addresses = Object.fromEntries(paths.map(([key, path]) => [key, address + path]));
  return { api, xlsxApi: `${address}xlsx/`, ...internal, ...addresses, ...config };
}

const open = { open: true };

export const routes = [
  rest(
    'GET',
    'check_kel_server',
    ({ org }) => new Raw({ ...org.check, client: org.code.toUpperCase() }),
    open,
  ),
  procedure(
    'fw_ui_json.get_ui_config_json',
    (call) => uiConfig(call, call.param('pv_client'), call.param('pv_app_name')),
    open,
  ),
  rest(
    'GET',
    'ui/:client/:source/json/app/:app',
    (call) => uiConfig(call, call.param('client'), call.param('app')),
    open,
  ),
];
