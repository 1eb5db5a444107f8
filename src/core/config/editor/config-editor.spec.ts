import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { httpError, ok, refused, setUpClient, settle, shownMessage } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import type { ConfigValues } from '../config-values';
import { KelNgConfigJsonApps } from './config-editor-apps';

const REST = 'http://hr/api/ui/acme/app/config/';
const RECORD = { theme: 'blue', grid: { rows: 5 }, uiConfigs: true, 'a.b': 1, services: 'node' };
const png = (size: number, type = 'image/png') =>
  new File([new Uint8Array(size)], 'logo.png', { type });

async function open(all: object = ok({ Tarvelo: RECORD }), values: ConfigValues = {}) {
  const { server, config } = setUpClient(values);
  server.on('json', all);
  config.setConfigApps(['Tarvelo']);
  const page: HTMLElement = TestBed.createComponent(KelNgConfigJsonApps).nativeElement;
  const find = <T extends HTMLElement>(selector: string) => page.querySelector<T>(selector)!;
  await waitFor(() => find('.kel-card, .kel-no-data'));

  async function press(selector: string) {
    const sent = server.requests.length;
    find(selector).click();
    await waitFor(() => expect(server.requests.length).toBeGreaterThan(sent));
    await settle();
  }
  async function choose(file: File) {
    const input = Object.defineProperty(find('[type=file]'), 'files', {
      value: [file],
      configurable: true,
    });
    input.dispatchEvent(new Event('change'));
    await settle();
  }
  const texts = (selector: string) =>
    [...page.querySelectorAll(selector)].map((e) => e.textContent.trim());
  return { server, config, find, press, choose, texts };
}

// The editor imports its server calls when needed, which takes a while on a busy machine.
describe('the configuration editor', { timeout: 30_000 }, () => {
  it('shows a control for each key, and saves them nested as they came, with the logo', async () => {
    const { server, find, press, choose, texts } = await open();
    expect(texts('mat-chip')).toEqual(['http://hr/', 'ACME', 'Browser']);
    expect(texts('mat-label, mat-slide-toggle')).toEqual(['theme', 'grid.rows', 'uiConfigs']);
    expect(find('[matFab]').hidden).toBe(true);

    Object.assign(find('[type=number]'), { value: '7' }).dispatchEvent(new Event('input'));
    await choose(png(2097152));
    expect(find<HTMLButtonElement>('[aria-label^=Sincronizar]').disabled).toBe(true);
    server.on(`${REST}app/Tarvelo`, ok('Gravado')).on('/logo', refused('Sem espaço'));
    await press('[matFab]');

    const [values, logo] = server.requests.filter(({ method }) => method === 'PUT');
    expect(values.body).toEqual({ theme: 'blue', grid: { rows: 7 }, uiConfigs: true });
    expect((logo.body as FormData).get('file')).toMatchObject({ name: 'logo.png' });
    expect(await shownMessage()).toBe('Formulário submetido com sucesso.\nSem espaço');
    expect(find('[matFab]').hidden).toBe(true);
  });

  it.each([
    [png(1, 'image/gif'), 'Introduza um ficheiro com a extensão correcta (.png)'],
    [png(2097153), 'O tamanho do ficheiro é superior ao suportado (2 MB)'],
  ])('refuses logo %#', async (file, message) => {
    const { find, choose } = await open();
    await choose(file);
    expect([await shownMessage(), find('[matFab]').hidden]).toEqual([message, true]);
  });

  it('generates a missing configuration, synchronises it, and tells a refusal', async () => {
    const { server, press, texts } = await open(ok({}));
    server.on(`${REST}app/Tarvelo`, ok({ theme: 'blue' }));
    await press('[matButton]');
    expect(await shownMessage()).toBe('Configuração gerada com sucesso');

    server.on('/sync', ok({ theme: 'blue', locale: 'pt' }));
    await press('[aria-label^=Sincronizar]');
    expect(texts('mat-label')).toEqual(['theme', 'locale']);

    server.on('/sync', refused('Sem modelo'));
    await press('[aria-label^=Sincronizar]');
    expect(await shownMessage()).toBe('Sem modelo');
    expect(texts('mat-label')).toEqual(['theme', 'locale']);
  });

  it.each([
    [httpError(500), 'Não foi possível concluir a operação (erro 500). Tente mais tarde.'],
    [httpError(504), expect.stringContaining('mas o pedido pode ter chegado')],
    [httpError(0), expect.stringContaining('mas o pedido pode ter chegado')],
    [{ error: 'Bad gateway' }, expect.stringContaining('possível confirmar se ficou registado')],
    [refused('Sem espaço'), 'Sem espaço'],
  ])('keeps the form and tells why after a save that got %j', async (reply, reason) => {
    const { server, find, press } = await open();
    const box = () => find<HTMLInputElement>('[type=number]');
    Object.assign(box(), { value: '7' }).dispatchEvent(new Event('input'));
    await settle();
    server.on(`${REST}app/Tarvelo`, reply);
    await press('[matFab]');
    expect(await shownMessage()).toEqual(reason);
    expect([box().value, find('[matFab]').hidden]).toEqual(['7', false]);
  });

  it.each([
    [{}, `${REST}json`, 'API Offline'],
    [{ services: 'node' as const }, 'http://hr/ui/acme/app/config/json', 'API Offline'],
    [
      { api: '', client: 'a&b' },
      'http://hr/fw_ui_json.get_all_ui_config_json?pv_client=a%26b',
      'Server Offline',
    ],
  ])('with %j asks %s, and says "%s" without an answer', async (values, address, text) => {
    const { server, texts } = await open(httpError(0), values);
    expect([server.requests[0].url, ...texts('.kel-no-data')]).toEqual([address, text]);
  });

  it('without "api", creates a configuration, but saves only if the values name one', async () => {
    const { server, config } = setUpClient({ api: undefined });
    server.on('set_ui_config_json?pv_app_name=A%23&pv_client=acme', {
      status: '1',
      mensagem: [{ a: 1 }],
    });
    expect(await firstValueFrom(config.createConfigJson('A#'))).toEqual({ a: 1 });

    expect(await firstValueFrom(config.setConfigJson('A', {}))).toBeUndefined();
    expect(await shownMessage()).toBe('É necessário ter API para fazer alterações');

    server.on('http://new/ui/acme/app/config/app/A', ok('Gravado'));
    expect(await firstValueFrom(config.setConfigJson('A', { api: 'http://new/' }))).toBe('Gravado');
  });
});
