import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { FormReads } from '@framework/screens/bases/form-reads';
import { httpError, ok, settle, setUpClient } from '@testing/test-client';
import { lateReply } from '@testing/test-views';
import { waitFor } from '@testing/wait-for';
import { filesIn } from '../file-facts';
import { KelNgUiFileButtonMobile } from '../mobile/file-button-mobile';

const DOCUMENT = {
  fileName: 'bi.pdf',
  link: 'docs/1',
  extension: 'application/pdf',
  description: 'BI',
};

const ADDED = new File([], 'added.pdf');

function open(mode: string, wfProcId: string, controller = new FormControl<File[] | ''>('')) {
  const { server } = setUpClient();
  server
    .on('docs/', new Blob(['x']))
    .on('id=7', ok({ documents: [DOCUMENT] }))
    .on('id=8', ok({}));
  const fixture = TestBed.createComponent(KelNgUiFileButtonMobile);
  const set = async (inputs: object) => {
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    await settle();
  };
  const docsChange = vi.fn();
  fixture.componentInstance.docsChange.subscribe(docsChange);
  const trigger = () => (fixture.nativeElement as HTMLElement).querySelector('button');
  return set({ mode, wfProcId, controller }).then(() => ({
    server,
    controller,
    docsChange,
    set,
    trigger,
  }));
}

describe('an attach button', () => {
  it.each([
    ['view', '8', false],
    ['edit', '', true],
  ])('in mode %s for process "%s" without documents is shown: %s', async (mode, id, shown) => {
    const { controller, trigger } = await open(mode, id);
    expect(!!trigger()).toBe(shown);
    expect(controller.value).toEqual([]);
  });

  it('loads the documents, and goes back to them when the mode changes', async () => {
    const { controller, docsChange, set, trigger } = await open('view', '7');
    expect(docsChange).toHaveBeenCalledExactlyOnceWith([DOCUMENT]);
    expect(trigger()?.textContent).toContain('Anexos (1)');

    controller.setValue([new File([], 'added.pdf')]);
    await set({ mode: 'edit' });
    expect(controller.value).toMatchObject([{ name: 'bi.pdf' }]);
    expect(controller.dirty).toBe(false);
  });

  it('shows in view mode that the list is loading, and can be clicked before the files have loaded', async () => {
    const { server, set, trigger } = await open('view', '');
    const [list, file] = [lateReply<object>(), lateReply<object>()];
    server.on('id=9', list.reply).on('docs/1', file.reply);
    await set({ wfProcId: '9' });
    expect([trigger()?.disabled, trigger()?.textContent.trim()]).toEqual([
      true,
      'attach_file Anexos…',
    ]);
    list.answer(ok({ documents: [DOCUMENT] }));
    await settle();
    expect(trigger()?.disabled).toBe(false);
    file.answer(new Blob(['x']));
    await waitFor(() => expect(trigger()?.textContent).toContain('Anexos (1)'));
  });

  it("keeps the user's files when the form renders it again", async () => {
    const changed = new FormControl<File[] | ''>([new File([], 'added.pdf')]);
    changed.markAsDirty();
    await open('edit', '7', changed);
    expect(changed.value).toMatchObject([{ name: 'added.pdf' }]);
  });

  it.each([
    [true, ['Anexos'], ['bi.pdf', 'nif.pdf', 'added.pdf']],
    [false, [], ['added.pdf']],
  ])(
    'keeps the stored files beside an added one only if several are allowed (%s)',
    async (multiple, missing, sent) => {
      const { server, controller, set } = await open('edit', '');
      const documents = [DOCUMENT, { ...DOCUMENT, fileName: 'nif.pdf', link: 'docs/2' }];
      server.on('id=9', ok({ documents })).on('docs/2', httpError(500));
      const reads = new FormReads();
      reads.serve(controller);
      const viewConfig = { insert: { upload: { multiple } } };
      await set({ wfProcId: '9', viewConfig });
      expect(reads.missing('lost')).toEqual(['Anexos']);

      controller.markAsDirty();
      controller.setValue([...(multiple ? filesIn(controller.value) : []), ADDED]);
      expect(reads.missing('lost')).toEqual(missing);

      server.on('docs/2', new Blob(['x']));
      reads.askAgain();
      await settle();
      expect([...reads.missing('lost'), ...reads.missing('awaited')]).toEqual([]);
      expect(
        filesIn(controller.value)
          .map(({ name }) => name)
          .sort(),
      ).toEqual(sent.sort());
      expect(controller.dirty).toBe(true);
    },
  );
});
