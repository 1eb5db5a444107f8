import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { RUI } from '@testing/signed-in';
import { httpError, ok, refused, setUpClient, shownMessage } from '@testing/test-client';
import { KelNgUiFileService } from './file-service';

const LIST = 'get_wfm_proc_documents';
const photo = (link: string) => ({ fileName: 'imgTmp.jpeg', link, extension: 'image/jpeg' });
const contents = (files: (File | undefined)[]) => Promise.all(files.map((file) => file?.text()));

function setUp() {
  const { server } = setUpClient({ api: '' });
  server
    .on('docs/', ({ url }) => new Blob([url.slice(-1)]))
    .on('id=1', ok({ documents: [photo('docs/a'), photo('docs/b')] }))
    .on('id=2', ok({ documents: [photo('docs/c')] }));
  return { server, service: TestBed.inject(KelNgUiFileService) };
}

describe('KelNgUiFileService', () => {
  it('requests a process once for two callers, and tells files of the same name apart', async () => {
    const { server, service } = setUp();
    const [first, second] = await Promise.all([
      service.getWfmDocuments('1'),
      service.getWfmDocuments(1),
    ]);
    expect(second).toEqual(first);
    const files = await Promise.all(second.map((doc) => firstValueFrom(service.getFile(doc))));
    expect(await contents(files)).toEqual(['a', 'b']);
    expect(files[1]).toMatchObject({ name: 'imgTmp.jpeg', type: 'image/jpeg' });
    expect(server.requests).toHaveLength(3);
  });

  it('empties its cache if called without an id, but not the lists that it has returned', async () => {
    const { service } = setUp();
    await service.getWfmDocuments('1');
    const held = service.getFiles();
    expect(await service.getWfmDocuments()).toEqual([]);
    expect(service.getFiles()).toEqual([]);
    expect(held).toHaveLength(2);
  });

  it("doesn't give one user's files to the next", async () => {
    const { server, service } = setUp();
    await service.getWfmDocuments('1');
    await TestBed.inject(AuthService).setAuthUser(RUI);
    server.on('id=1', ok({ documents: [photo('docs/z')] }));
    expect(await contents((await service.getAttachments('1')).files)).toEqual(['z']);
  });

  it('gives each of two parallel calls its own files, and caches those of the later one', async () => {
    const { service } = setUp();
    const [early] = await Promise.all([service.getAttachments('1'), service.getAttachments('2')]);
    expect(await contents(early.files)).toEqual(['a', 'b']);
    expect(await contents(service.getFiles())).toEqual(['c']);
  });

  it.each([
    ['asks again after a failure', httpError(500), 2],
    ['asks again after a garbled list', ok({ documents: 'x' }), 2],
    ['keeps a process without documents', ok({}), 1],
  ])('%s', async (_, reply, requests) => {
    const { server, service } = setUp();
    server.on(LIST, reply);
    expect(await service.getWfmDocuments('1')).toEqual([]);
    await service.getWfmDocuments('1');
    expect(server.requestsTo(LIST)).toHaveLength(requests);
  });

  it.each([
    ['a picture', new Blob(['x'], { type: 'image/png' }), true],
    ['a page', new Blob(['x'], { type: 'text/html' }), false],
    ['JSON', new Blob(['{}'], { type: 'application/json' }), false],
    ['a page named a picture', new Blob(['<!DOCTYPE html>'], { type: 'image/jpeg' }), false],
  ])('reads a lone document that comes as %s', async (_, file, complete) => {
    const { server, service } = setUp();
    server.on(LIST, ok({ documents: photo('docs/a') })).on('docs/a', file);
    const read = await service.getAttachments('1');
    expect([read.complete, read.files.length]).toEqual([complete, Number(complete)]);
  });

  it('does not take a refusal for the document', async () => {
    const { server, service } = setUp();
    server.on(
      'docs/a',
      new Blob([JSON.stringify(refused('Sem acesso'))], { type: 'application/json' }),
    );
    const [lost] = await service.getWfmDocuments('1');
    expect(await contents(service.getFiles())).toEqual(['b']);
    expect(await firstValueFrom(service.getFile(lost))).toBeUndefined();
    expect(await shownMessage()).toBe('Sem acesso');
    expect((await service.getAttachments('1')).complete).toBe(false);
    expect(server.requestsTo('docs/a')).toHaveLength(2);
  });

  it.each([
    ['https://rh.example', true],
    ['http://127.0.0.1:4200', true],
    ['http://localhost', false],
  ])('counts %s as secure: %s', (address, secure) => {
    expect(KelNgUiFileService.isSecure(new URL(address))).toBe(secure);
  });
});
