import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { httpError, setUpClient } from '@testing/test-client';
import { KelNgUtilService } from './util-service';

describe('KelNgUtilService', () => {
  afterEach(() => vi.restoreAllMocks());

  it('names and types what it downloads, and gives no file after a failure', async () => {
    const { server } = setUpClient({ api: '' });
    server.on('docs/1', new Blob(['abc'], { type: 'image/png' })).on('docs/2', httpError(500));
    const util = TestBed.inject(KelNgUtilService);
    const descriptors = [
      { filename: 'a', id: 7 },
      { filename: 'b', mimetype: 'text/plain' },
    ];

    const files = await firstValueFrom(util.getFiles('docs/1', descriptors));
    expect(files.map(({ name, type, size, id }) => [name, type, size, id])).toEqual([
      ['a', 'image/png', 3, 7],
      ['b', 'text/plain', 3, undefined],
    ]);
    expect(server.requests[0].responseType).toBe('blob');
    expect(await firstValueFrom(util.getFile('docs/2', descriptors[0]))).toBeUndefined();
  });

  it.each(['GET', 'POST'] as const)('repeats a %s for a file if no reply came', async (verb) => {
    const { server } = setUpClient({ api: '' });
    server.on('docs/1', () => (server.requests.length > 1 ? new Blob(['abc']) : httpError(0)));
    const util = TestBed.inject(KelNgUtilService);
    const file = await firstValueFrom(util.getFile('docs/1', { filename: 'a' }, verb));
    expect(file?.size).toBe(3);
  });

  it('saves a file through a temporary link', () => {
    vi.useFakeTimers();
    vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:a');
    const revoke = vi.spyOn(URL, 'revokeObjectURL').mockReturnValue();
    const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
    KelNgUtilService.downloadFile(new File([], 'recibo.pdf'));
    expect(click.mock.contexts[0]).toMatchObject({
      href: 'blob:a',
      download: 'recibo.pdf',
      isConnected: false,
    });
    expect(revoke).not.toHaveBeenCalled();
    vi.runAllTimers();
    expect(revoke).toHaveBeenCalledWith('blob:a');
    vi.useRealTimers();
  });
});
