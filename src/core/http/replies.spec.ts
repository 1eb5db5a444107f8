import { HttpBackend, HttpEventType, type HttpEvent } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, NEVER, Subject } from 'rxjs';
import { httpError, ok, refused, setUpClient, shownMessage } from '@testing/test-client';
import type { ApiResponse, RequestOptions } from './api-response';
import { HttpApiService } from './http-api-service';
import { LEFT_OUT, multipart } from './multipart';
import {
  firstIn,
  firstRowsIn,
  keyedRowsIn,
  nothingIfUnread,
  ONLY_KEY,
  readRecord,
  readRows,
  readWholeList,
  recordIn,
  replyTo,
  rowsIn,
  wholeListIn,
} from './read-reply';
import { readSave } from './save-result';

const ROW = { ID: 1 };

function answeredWith(reply: object | null) {
  setUpClient({ api: '' }).server.on('p', reply);
  return TestBed.inject(HttpApiService).get('p');
}

describe('reading a reply', () => {
  const rows = (reply: ApiResponse) => readRows(reply, 'R');
  const orNone = (reply: ApiResponse) => readRows(reply, 'R', { refusal: 'empty' });
  const only = (reply: ApiResponse) => readRows(reply, ONLY_KEY);
  const keyed = async (reply: ApiResponse) => keyedRowsIn(reply, 'R');
  const record = (reply: ApiResponse) => readRecord(reply, 'R');
  const recordOrNone = (reply: ApiResponse) => readRecord(reply, 'R', { missing: 'empty' });

  it.each<[ApiResponse, (reply: ApiResponse) => Promise<unknown>, unknown]>([
    [ok({ R: ROW }), rows, [ROW]],
    [ok({ R: [{}] }), rows, []],
    [ok({ R: null }), rows, []],
    [ok(), rows, []],
    [ok(''), rows, []],
    [ok(null), rows, undefined],
    [ok({ R: [ROW, 5] }), rows, undefined],
    [refused(), rows, undefined],
    [refused(), orNone, []],
    [{ ...refused(), id: 401 }, orNone, undefined],
    [ok({ ANY: [ROW] }), only, [ROW]],
    [ok({ A: [], B: [] }), only, undefined],
    [ok({ R: { 7: ROW } }), keyed, [['7', ROW]]],
    [ok({ R: 'x' }), keyed, undefined],
    [ok(), record, undefined],
    [ok(), recordOrNone, {}],
    [ok(), readWholeList, []],
    [ok('x'), readWholeList, undefined],
  ])('case %#: %j', async (reply, read, expected) => {
    expect(await read(reply).catch(nothingIfUnread)).toEqual(expected);
  });

  it.each<[object, (reply: ApiResponse) => unknown, unknown]>([
    [{ R: [] }, (reply) => rowsIn(reply, 'R'), []],
    [{ error: 'x' }, (reply) => rowsIn(reply, 'R'), undefined],
    [{ error: 'x' }, (reply) => recordIn(reply, 'R', { missing: 'empty' }), undefined],
    [{ status: '1', mensagem: null }, (reply) => rowsIn(reply, 'R'), undefined],
    [{ nre: 1 }, (reply) => firstIn(reply, { known: ['nre'] }), { nre: 1 }],
    [{ error: 'x' }, (reply) => firstIn(reply, { known: ['nre'] }), undefined],
    [[ROW], wholeListIn, [ROW]],
    [{ error: 'x' }, wholeListIn, undefined],
    [{ error: 'x' }, firstRowsIn, undefined],
  ])('without envelope, case %#: %j', async (reply, read, expected) => {
    const reading = replyTo(answeredWith(reply)).then(read);
    expect(await reading.catch(nothingIfUnread)).toEqual(expected);
  });

  it('tells the user of a good reply that cannot be read', async () => {
    await expect(readRows(answeredWith(ok({ R: 'x' })), 'R')).rejects.toThrow();
    expect(await shownMessage()).toContain('carregar os dados');
  });
});

describe('reading a save', () => {
  const UNCONFIRMED = { status: 0, unconfirmed: true };

  it.each<[object | null, 'result' | 'envelope', object]>([
    [ok({ status: '1', id: 9, texto: 'Sim' }), 'result', { status: 1, id: 9, text: 'Sim' }],
    [ok({ status: 0, mensagem: 'Não' }), 'result', { status: 0, text: 'Não' }],
    [{ status: -1, message: [{ status: 1 }] }, 'result', { status: -1 }],
    [ok({ text: 'Talvez' }), 'result', UNCONFIRMED],
    [{ status: 2, id: 9, message: [{ status: 0 }] }, 'envelope', { status: 2, id: 9 }],
    [null, 'envelope', UNCONFIRMED],
    [{ error: 'x' }, 'envelope', UNCONFIRMED],
  ])('%j by the status of its %s', async (reply, statusOf, result) => {
    expect(await readSave(answeredWith(reply), statusOf)).toMatchObject(result);
  });
});

describe('a call without an answer', () => {
  afterEach(() => vi.useRealTimers());

  it.each<[RequestOptions, number, number, boolean]>([
    [{}, 0, 60, false],
    [{ heavy: false }, 0, 20, false],
    [{ heavy: true }, 0, 120, false],
    [{ write: true }, 0, 120, true],
    [{ responseType: 'blob' }, 100, 220, false],
  ])('with %j, and the last data at %i s, fails at %i s', async (options, moved, limit, warned) => {
    const events = new Subject<HttpEvent<unknown>>();
    setUpClient({}, [{ provide: HttpBackend, useValue: { handle: () => events } }]);
    vi.useFakeTimers();
    const replies: ApiResponse[] = [];
    TestBed.inject(HttpApiService)
      .get('p', {}, options)
      .subscribe((reply) => replies.push(reply));
    await vi.advanceTimersByTimeAsync(moved * 1000);
    if (moved) events.next({ type: HttpEventType.DownloadProgress, loaded: 1 });
    await vi.advanceTimersByTimeAsync((limit - moved) * 1000 - 1);
    expect(replies).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(replies).toMatchObject([{ status: -2, httpStatus: 0 }]);
    TestBed.tick();
    vi.useRealTimers();
    expect((await shownMessage()).includes('pode ter chegado')).toBe(warned);
  });

  it.each([
    [200, 'pode ter chegado'],
    [201, 'pode ter chegado'],
    [502, 'pode ter chegado'],
    [503, 'erro 503'],
    [504, 'pode ter chegado'],
    [413, 'ficheiro é demasiado grande'],
  ])('a write that ends in HTTP %i says "%s"', async (status, text) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    setUpClient({ api: status === 413 ? 'http://hr/' : '' }).server.on('p', httpError(status));
    const api = TestBed.inject(HttpApiService);
    api.reportsErrors = true;
    await readSave(api.post('p', {}, { write: true }), 'envelope');
    expect(await shownMessage()).toContain(text);
  });

  it.each([0, 502])(
    'a read that ends in HTTP %i too leaves the warning that the write may have arrived',
    async (status) => {
      setUpClient().server.on('p', httpError(status));
      const api = TestBed.inject(HttpApiService);
      await readSave(api.post('p', {}, { write: true }), 'envelope');
      await firstValueFrom(api.get('p'));
      expect(await shownMessage()).toContain('pode ter chegado');
    },
  );

  it('an upload has no time limit while data is being sent', async () => {
    const events = new Subject<HttpEvent<unknown>>();
    const handle = ({ reportProgress }: { reportProgress: boolean }) =>
      reportProgress ? events : NEVER;
    setUpClient({}, [{ provide: HttpBackend, useValue: { handle } }]);
    vi.useFakeTimers();
    const ended = vi.fn();
    const body = multipart({ parr_file: [new File(['a'], 'a.pdf')] });
    TestBed.inject(HttpApiService).post('p', body, { write: true }).subscribe(ended);
    await vi.advanceTimersByTimeAsync(100_000);
    events.next({ type: HttpEventType.UploadProgress, loaded: 1 });
    await vi.advanceTimersByTimeAsync(100_000);
    expect(ended).not.toHaveBeenCalled();
  });
});

describe('multipart', () => {
  it('repeats a list, leaves a part out, and sends rows in turn', () => {
    const body = multipart({ a: ['x', 0], b: LEFT_OUT, c: undefined }, { d: 1, e: 2 }, { d: 3 });
    expect([...body].map((part) => part.join('=')).join()).toBe('a=x,a=0,c=,d=1,e=2,d=3');
  });
});
