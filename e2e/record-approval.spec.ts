import { SAMPLE_PASSWORD } from '../hr-server/data/people';
import { approve, reject } from './support/approve';
import { expect, test } from './support/journey';

test('the mock server puts an approved change into the record, and drops a rejected one', async ({
  hr,
  request,
}) => {
  const data = { user: 'beatriz', password: SAMPLE_PASSWORD };
  const signIn = await request.post(`${hr.url}auth/acme/web/login`, { data });
  const headers = { Authorization: (await signIn.json()).message[0].jwt };
  const ask = async (procedure: string, more = {}) => {
    const params = { pv_cad_nre: '1007', ...more };
    const reply = await request.get(`${hr.url}pay_cad_ident_json.${procedure}`, {
      headers,
      params,
    });
    return (await reply.json()).message[0];
  };
  const remove = (member: number) => ask('del_prt_agregado_json', { pv_cd_agregado: member });
  const household = async () => (await ask('get_agregados_json')).AGREGADOS;

  expect(await ask('get_agregados_json', { pv_cad_nre: '1008' })).toContain('Não tem acesso');
  expect(await remove(2)).toMatchObject({ status: 0 });

  await remove(3);
  await reject(hr);
  expect(await ask('get_prt_agregados_json')).toEqual({ PRT_AGREGADOS: '' });
  expect(await household()).toHaveLength(3);

  await remove(3);
  await approve(hr);
  expect(await household()).toHaveLength(2);
});
