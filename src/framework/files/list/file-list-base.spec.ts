import { LiveAnnouncer } from '@angular/cdk/a11y';
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { DeviceFiles } from '@device/device-files';
import { ok, settle, setUpClient, shownMessage } from '@testing/test-client';
import { FormReads } from '@framework/screens/bases/form-reads';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { KelNgUiFileUploadMobile } from '../mobile/file-upload-mobile';
import { KelNgUiFileUploader } from '../uploader/uploader';
import type { FileListBase } from './file-list-base';

const SHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
const file = (name: string, type = '', size = 1) =>
  new File([new Uint8Array(size)], name, { type });
const image = (name: string) => file(name, 'image/png');
const renamedHeic = new File(['\0\0\0\x18ftypheic'], 'a.jpg', { type: 'image/jpeg' });

async function open(type: Type<FileListBase>, inputs: object, value: unknown = '') {
  const preview = vi.fn(async ({ name }: File) => name);
  const { server } = setUpClient({}, [{ provide: DeviceFiles, useValue: { preview } }]);
  server
    .on('docs/', new Blob(['x']))
    .on(
      'id=7',
      ok({ documents: [{ fileName: 'bi.pdf', link: 'docs/1', extension: 'application/pdf' }] }),
    );
  KelNgValidatorsService.config.set([
    { type: 'fileDropSize', errorMessage: 'Até ##SIZE##' },
    { type: 'fileDropExt', errorMessage: 'Só ##TYPES##' },
    { type: 'fileEmpty', errorMessage: 'Vazio' },
  ]);
  const controller = new FormControl(value);
  const fixture = TestBed.createComponent(type);
  for (const [name, given] of Object.entries({ controller, ...inputs })) {
    fixture.componentRef.setInput(name, given);
  }
  const list = fixture.componentInstance;
  const events: [string, unknown][] = [];
  const names = (files: unknown) => (files as File[] | undefined)?.map(({ name }) => name);
  controller.valueChanges.subscribe((files) => events.push(['value', names(files)]));
  list.fileAccept.subscribe((files) => events.push(['accept', names(files)]));
  list.fileRemove.subscribe((files) => events.push(['remove', names(files)]));
  await settle();
  return { fixture, list, controller, events, preview, held: () => names(controller.value) };
}

// Angular removes a test's components by their element id. These lists have none, so they would
// stay on the page.
afterEach(() => document.body.replaceChildren());

describe.each([
  ['the uploader', KelNgUiFileUploader],
  ["the phone's list", KelNgUiFileUploadMobile],
])('%s', (_, type) => {
  it.each([
    ['no value', '', undefined, []],
    ['no value and a process', '', '7', ['bi.pdf']],
    ['an empty list and a process', [], '7', []],
    ['files', [image('a.png'), file('b.pdf')], '7', ['a.png', 'b.pdf']],
  ])('starts from %s, and that is no change by the user', async (_, value, wfProcId, listed) => {
    const { list, controller, events, held } = await open(type, { wfProcId }, value);
    expect(list.files().map(({ name }) => name)).toEqual(listed);
    expect(held()).toEqual(listed);
    expect(events).toEqual(listed.length ? [['value', listed]] : []);
    expect(controller.dirty).toBe(false);
  });

  it('replaces its one file, and reports nothing left after the removal', async () => {
    const { list, controller, events } = await open(type, {}, [file('old.pdf')]);
    list.onFileInput({ files: ['no file', file('new.pdf')] });
    await settle();
    expect(controller.dirty).toBe(true);
    list.removeFile(0);
    expect(events.slice(1)).toEqual([
      ['value', ['new.pdf']],
      ['accept', ['new.pdf']],
      ['value', []],
      ['remove', undefined],
    ]);
  });

  it('announces all added files at once, since a second text would interrupt the first', async () => {
    const { list } = await open(type, { multiple: true });
    const announce = vi.spyOn(TestBed.inject(LiveAnnouncer), 'announce');
    list.onFileInput({ files: [file('a.pdf'), image('b.png'), file('empty.pdf', '', 0)] });
    await settle();
    expect(announce.mock.calls).toEqual([['a.pdf, b.png']]);
  });

  it("doesn't bring back files that the form has removed", async () => {
    const { list, controller, held } = await open(type, { multiple: true }, [file('old.pdf')]);
    controller.reset();
    list.onFileInput({ files: [file('new.pdf')] });
    await settle();
    expect(held()).toEqual(['new.pdf']);
  });
});

describe('a file list', () => {
  const [browser, phone] = [KelNgUiFileUploader, KelNgUiFileUploadMobile];

  it.each([
    [browser, '', file('a.exe'), []],
    [browser, '', file('a.pdf', '', 0), ['a.pdf - Vazio']],
    [browser, SHEET, file('a.xlsx'), []],
    [browser, 'image/png', file('a.xlsx'), ['Só *.png']],
    [browser, SHEET, file('a.xlsx', '', 3000), ['a.xlsx - 3 KB - Até 0 KB', 'Só *.xlsx']],
    [browser, 'image/png, image/jpeg', file('a.jpg', 'image/jpeg'), ['Só *.png, *.jpeg']],
    [browser, ['image/png', 'text/csv'], file('a.csv', 'text/csv'), []],
    [browser, '', renamedHeic, ['Não foi possível abrir esta imagem. Escolha outra.']],
    [phone, 'application/docx', file('a.docx'), []],
    [phone, 'application/msword', file('a.docx'), ['Só *.msword']],
    [phone, 'text/csv', file('a.csv', 'text/csv', 3000), ['a.csv - 3 kB - Até 300 B']],
  ])('judges a pick by size and type (case %#)', async (type, supportedFiles, pick, refusals) => {
    const { list, held } = await open(type, { supportedFiles, maximumFileSize: 300 }, [
      file('old'),
    ]);
    list.onFileInput({ files: [pick] });
    await settle();
    expect(list.errorMessages()).toEqual(refusals);
    expect(held()).toEqual([refusals.length ? 'old' : pick.name]);
  });

  it('keeps its one file while the next cannot be read, and lets the latest pick win', async () => {
    const { list, preview, held } = await open(phone, {}, [file('old.pdf')]);
    preview.mockRejectedValueOnce(new Error('Disk full'));
    await list.acceptHandler(image('unreadable.png'));
    expect(held()).toEqual(['old.pdf']);

    preview.mockImplementationOnce(() => settle().then(() => 'late'));
    await Promise.all([
      list.acceptHandler(image('slow.png')),
      list.acceptHandler(image('last.png')),
    ]);
    expect(held()).toEqual(['last.png']);
  });

  it('says that a file is unreadable, even if the list has closed', async () => {
    const { fixture, list } = await open(browser, {});
    const gone = Object.assign(file('gone.pdf'), {
      arrayBuffer: () => Promise.reject(new Error()),
    });
    list.onFileInput({ files: [gone] });
    fixture.destroy();
    expect(await shownMessage()).toContain('Não foi possível ler gone.pdf');
  });

  it('holds the form until the file has been read, even if the list closes meanwhile', async () => {
    const { fixture, list, controller, held } = await open(phone, { multiple: true });
    const [form, reads] = [new FormGroup({ controller }), new FormReads()];
    reads.serve(form);
    list.onFileInput({ files: [file('slow.pdf')] });
    expect([form.dirty, reads.missing('awaited')]).toEqual([true, ['slow.pdf']]);
    fixture.destroy();
    controller.setValue([file('added-in-the-next-list.pdf')]);
    await settle();
    expect(held()).toEqual(['added-in-the-next-list.pdf', 'slow.pdf']);
    expect(reads.missing('awaited')).toEqual([]);
  });
});
