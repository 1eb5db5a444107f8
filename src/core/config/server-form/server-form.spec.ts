import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { httpError, setUpClient, settle, TEST_ENV } from '@testing/test-client';
import { KelNgConfig } from './server-form';

async function open() {
  const { server, config } = setUpClient(
    { env: { ...TEST_ENV, production: false }, docxApi: 'http://hr/docs/', theme: 'old' },
    [provideRouter([{ path: 'login', children: [] }])],
  );
  config.setConfigOptions({ onSaveUrl: 'login' });
  Object.assign(localStorage, { jwt: 'a', cookie: 'b' });
  server.on('check_kel_server', { status: 'OK', version: 300, client: 'BETA' });
  server.on('get_ui_config_json', { status: '1', mensagem: [{ schema: 'NEW' }] });
  const page: HTMLElement = TestBed.createComponent(KelNgConfig).nativeElement;
  await settle();

  const button = page.querySelector('button')!;
  async function save(address: string) {
    const input = page.querySelector('input')!;
    input.value = address;
    for (const event of ['input', 'blur']) input.dispatchEvent(new Event(event));
    await settle();
    button.click();
    await settle();
  }
  const error = () => page.querySelector('mat-error')?.textContent;
  return { server, config, button, save, error, url: () => TestBed.inject(Router).url };
}

describe('the server form', () => {
  it("removes the old server's tokens and addresses before it announces the new one", async () => {
    const { config, save, url } = await open();
    let announced;
    config.getConfigServerChange().subscribe(() => {
      const { server, client, api, docxApi, schema } = config.getConfig();
      announced = { server, client, api, docxApi, schema, stored: { ...localStorage } };
    });
    await save('http://beta');

    expect(announced).toEqual({ server: 'http://beta/', client: 'beta', stored: {} });
    expect(config.getConfig()).toMatchObject({ schema: 'NEW', theme: 'old', api: undefined });
    expect(localStorage['server']).toBe('http://beta/');
    expect(url()).toBe('/login');
  });

  it('keeps the tokens when the same server is saved', async () => {
    const { save } = await open();
    await save('http://hr');
    expect(Object.values(localStorage).sort()).toEqual(['a', 'b', 'http://hr/']);
  });

  it("does not take a new server for loaded when its configuration can't be read", async () => {
    const { server, config, save } = await open();
    server.on('get_ui_config', httpError(500));
    await save('http://beta');
    expect(await config.ensureLoaded()).toBe(false);
  });

  it.each([
    ['', 'nothing', null, 'Deve preencher um endereço web', undefined],
    ['http://b/', 'check_kel', httpError(0), 'Servidor Inválido', undefined],
    [
      'http://b/',
      'check_kel',
      { status: 'OK', version: 299 },
      'A versão está desatualizada',
      undefined,
    ],
    ['http://b/', 'get_ui_config', httpError(500), 'Servidor Inválido', 'http://b/'],
  ])('stays open with "%s" when %s gives %j', async (address, part, reply, text, stored) => {
    const { server, button, save, error, url } = await open();
    server.on(part, reply);
    await save(address);
    expect([error(), button.disabled, url()]).toEqual([text, true, '/']);
    expect(localStorage['server']).toBe(stored);
  });
});
