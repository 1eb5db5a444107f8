import { appConfigs, TEMPLATE, uploadedLogos } from '../data/ui-configs';
import { procedure, refusal, rest, type Call, type Handler } from '../route';

const forAdministrators =
  (handler: Handler): Handler =>
  (call) =>
    call.user.rights.includes('VORMI_SUPER_USER')
      ? handler(call)
      : refusal('Só um administrador pode alterar a configuração.');

const appOf = (call: Call) => call.param('app') || call.param('pv_app_name');

function configOf(call: Call) {
  const config = appConfigs(call.org).get(appOf(call));
  if (!config) throw refusal('Esta aplicação ainda não tem configuração.');
  return config;
}

const list = forAdministrators(({ org }) => Object.fromEntries(appConfigs(org)));

const create = forAdministrators((call) => {
  const configs = appConfigs(call.org);
  if (configs.has(appOf(call))) return refusal('Esta aplicação já tem configuração.');
  return configs.set(appOf(call), { ...TEMPLATE }).get(appOf(call));
});

const save = forAdministrators((call) => Object.assign(configOf(call), call.body));

const sync = forAdministrators((call) =>
  Object.assign(configOf(call), { ...TEMPLATE, ...configOf(call) }),
);

const saveLogo = forAdministrators((call) => {
  const [file] = call.files('file');
  if (file?.type !== 'image/png') return refusal('O logótipo tem de ser uma imagem PNG.');
  uploadedLogos(call.org).set(appOf(call), file);
  return 'Logótipo gravado.';
});

const family = 'ui/:client/:source/config';

export const routes = [
  procedure('fw_ui_json.get_all_ui_config_json', list),
  procedure('fw_ui_json.set_ui_config_json', create),
  rest('GET', `${family}/json`, list),
  rest('POST', `${family}/app/:app`, create),
  rest('PUT', `${family}/app/:app`, save),
  rest('PUT', `${family}/app/:app/sync`, sync),
  rest('PUT', `${family}/app/:app/logo`, saveLogo),
];
