import { procedure, Raw, refusal, rest, type Call } from '../route';

function uiConfig({ org, address }: Call, client: string) {
  if (client !== org.code) throw refusal('Cliente desconhecido.');
  return { api: `${address}api/`, ...org.uiConfig };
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
    (call) => uiConfig(call, call.param('pv_client')),
    open,
  ),
  rest(
    'GET',
    'ui/:client/:source/json/app/:app',
    (call) => uiConfig(call, call.param('client')),
    open,
  ),
];
