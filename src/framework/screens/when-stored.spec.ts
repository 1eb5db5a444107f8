import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { firstValueFrom, NEVER } from 'rxjs';
import { ChangedElsewhere } from '@core/changed-elsewhere';
import type { RequestOptions } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { httpError, ok, refused, settle } from '@testing/test-client';
import { lateReply, setUpViews } from '@testing/test-views';
import { waitFor } from '@testing/wait-for';
import { ConfirmDialogComponent } from './dialogs/confirm-dialog';
import { whenStored } from './when-stored';

function start() {
  const { server } = setUpViews({});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const write = async (reply: object, write: RequestOptions['write'] = true) => {
    server.on('set_record', reply);
    TestBed.inject(HttpApiService).post('set_record', {}, { write }).subscribe();
    await settle();
  };
  /** Stands for a screen that reads one record when it opens. Returns that read. */
  const open = () => {
    const read = vi.fn(async () => 'record');
    const reads = TestBed.runInInjectionContext(() => whenStored(() => void reads.latest(read)));
    void reads.latest(read);
    return read;
  };
  return { server, write, open };
}

type Write = ReturnType<typeof start>['write'];

it.each([
  ['was stored', ok('Gravado'), true, 2],
  ['was stored, without an answer', httpError(504), true, 2],
  ['was refused', refused(), true, 1],
  ['changed a preference', ok('Gravado'), 'unseen' as const, 1],
])(
  'after a write that %s a screen reads again if its content may be old',
  async (_, reply, kind, times) => {
    const { write, open } = start();
    const read = open();
    await write(reply, kind);
    expect(read).toHaveBeenCalledTimes(times);
  },
);

it('a screen that opens during a write reads once, after it', async () => {
  const { write, open } = start();
  const { reply, answer } = lateReply<object>();
  await write(reply);
  const read = open();
  await settle();
  expect(read).not.toHaveBeenCalled();
  answer(ok('Gravado'));
  await settle();
  expect(read).toHaveBeenCalledOnce();
});

it('a screen behind a dialog reads again after the dialog has closed and its write has ended', async () => {
  const { write, open } = start();
  const read = open();
  const { reply, answer } = lateReply<object>();
  const dialog = TestBed.inject(MatDialog).open(ConfirmDialogComponent, { data: {} });
  const sent = firstValueFrom(dialog.afterClosed()).then(() => write(reply));
  await write(httpError(504));
  dialog.close();
  await sent;
  expect(read).toHaveBeenCalledOnce();
  answer(refused());
  await waitFor(() => expect(read).toHaveBeenCalledTimes(2));
});

it.each([
  ['after a write that the screen shows by itself', (write: Write) => write(ok('Removido'))],
  [
    'after a change of employee',
    () => TestBed.inject(KelColaboradorService).setColaborador('1008'),
  ],
])('earlier reads are not compared when the user returns, %s', async (_, goOn) => {
  const { server, write } = start();
  const found = vi.fn();
  TestBed.inject(ChangedElsewhere).found.subscribe(found);
  TestBed.runInInjectionContext(() => whenStored(() => {}, NEVER));
  server.on('trip', ok({ id: 1 }));
  TestBed.inject(HttpApiService).read('trip').subscribe();
  await settle();
  server.on('trip', refused());
  await goOn(write);
  vi.setSystemTime(Date.now() + 10 * 60_000);
  window.dispatchEvent(new Event('pointermove'));
  await settle();
  vi.useRealTimers();
  expect(found).not.toHaveBeenCalled();
});

describe('in a dialog, after a write', () => {
  const button = () => document.querySelector<HTMLElement>('look-behind button');

  async function writeIn(mode: string, reply: object) {
    const { write, open } = start();
    const read = open();
    TestBed.inject(MatDialog).open(ConfirmDialogComponent, { data: { mode } });
    await settle();
    await write(reply);
    return read;
  }

  it('without a reply, the user can look at the page behind, which reads again', async () => {
    const page = document.body.appendChild(document.createElement('main'));
    const read = await writeIn('ADD', httpError(504));
    const state = () => [button()?.textContent.trim(), page.ariaHidden, read.mock.calls.length];
    expect(state()).toEqual(['Verificar', 'true', 1]);
    button()?.click();
    await settle();
    expect(state()).toEqual(['Voltar ao formulário', null, 2]);
    page.click();
    await settle();
    expect(state()).toEqual(['Verificar', 'true', 2]);
    page.remove();
  });

  it.each([
    ['that was refused', 'ADD', refused()],
    ['that can be repeated', 'EDIT', httpError(504)],
  ])('%s, there is no button to look at the page behind', async (_, mode, reply) => {
    await writeIn(mode, reply);
    expect(button()).toBeNull();
  });
});
