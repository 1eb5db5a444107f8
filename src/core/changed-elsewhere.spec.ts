import { Component, createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { HttpApiService } from '@core/http/http-api-service';
import { setUpSignedIn } from '@testing/signed-in';
import { httpError, ok, refused, settle } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { ChangedElsewhere } from './changed-elsewhere';

@Component({ template: '' })
class AnyDialog {}

function start() {
  const { server, router } = setUpSignedIn();
  server.on('record', ok({ name: 'Ana' })).on('team', refused('Sem dados'));
  const http = TestBed.inject(HttpApiService);
  const changed = TestBed.inject(ChangedElsewhere);
  const found = vi.fn();
  changed.found.subscribe(found);

  /** Opens a part of the screen that reads `paths`. */
  async function open(...paths: string[]) {
    const part = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    part.runInContext(() => changed.follow());
    for (const path of paths) http.read(path).subscribe();
    await settle();
    return part;
  }

  /** The user returns after ten minutes, and at once clicks a button and a text box. */
  async function comeBack() {
    const pressed = vi.fn();
    document.body.innerHTML =
      '<main><button></button><mat-form-field><input></mat-form-field></main>';
    const [button, box] = document.querySelectorAll<HTMLElement>('button, input');
    for (const target of [button, box]) target.addEventListener('click', () => pressed(target));
    vi.setSystemTime(Date.now() + 10 * 60_000);
    window.dispatchEvent(new Event('pointermove'));
    button.click();
    box.click();
    expect(pressed.mock.calls).toEqual([[box]]);
    await settle();
    return () => [found.mock.calls.length, pressed.mock.calls.length - 1];
  }
  return { server, router, changed, open, comeBack };
}

const ACTS = [0, 1];
const DROPPED = [1, 0];

afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
});

it.each([
  ['acts if nothing has changed', {}, ACTS],
  ['is dropped if something has changed', { record: ok({ name: 'Eva' }) }, DROPPED],
  ['is dropped if a list is no longer empty', { team: ok({ name: 'Rui' }) }, DROPPED],
  ['acts if a read only fails', { record: httpError(500) }, ACTS],
  [
    'is dropped if one read fails and another has changed',
    { record: httpError(500), team: ok({ name: 'Rui' }) },
    DROPPED,
  ],
])('a click at the return waits for the server, and %s', async (_, meanwhile, expected) => {
  const { server, open, comeBack } = start();
  await open('record', 'team');
  for (const [path, reply] of Object.entries(meanwhile)) server.on(path, reply);
  const outcome = await comeBack();
  expect(outcome()).toEqual(expected);
});

it('a click at the return waits until the server is back, which `serverBack` emits', async () => {
  const { server, changed, open, comeBack } = start();
  const back = vi.fn();
  changed.serverBack.subscribe(back);
  await open('record');
  server.on('record', httpError(0));
  const outcome = await comeBack();
  expect([outcome(), back.mock.calls]).toEqual([[0, 0], []]);
  server.on('record', ok({ name: 'Ana' }));
  await waitFor(() => expect(outcome()).toEqual(ACTS));
  expect(back).toHaveBeenCalledOnce();
});

it('clicks on the next screen do not wait for the check of the former one', async () => {
  const { server, router, open, comeBack } = start();
  await open('record');
  server.on('record', httpError(0));
  const outcome = await comeBack();
  await router.navigateByUrl('next');
  document.querySelector('button')!.click();
  expect(outcome()).toEqual(ACTS);
});

it('data that only a dialog has read again counts as changed for the screen behind', async () => {
  const { server, open, comeBack } = start();
  await open('record');
  server.on('record', ok({ name: 'Eva' }));
  const dialog = TestBed.inject(MatDialog).open(AnyDialog);
  await open('record');
  dialog.close();
  const outcome = await comeBack();
  expect(outcome()).toEqual(DROPPED);
});

it('the data of a tab that was left is no longer checked', async () => {
  const { server, changed, open, comeBack } = start();
  // The screen around the tabs.
  TestBed.runInInjectionContext(() => changed.follow('team'));
  const tab = await open('record');
  await open('team');
  tab.destroy();
  server.on('record', ok({ name: 'Eva' }));
  const outcome = await comeBack();
  expect(outcome()).toEqual(ACTS);
});
