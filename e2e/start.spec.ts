import { expect, test } from './support/journey';

test('the browser build finds its server through the file of its path', async ({ client, hr }) => {
  await client.open();
  await expect
    .poll(() => hr.callsTo('get_ui_config_json')[0]?.params.get('pv_client'))
    .toBe('acme');
});
