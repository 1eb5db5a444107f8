import { settle } from '@testing/test-client';
import { openScreen, setUpScreen } from '@testing/test-views';
import { KelNgUiEditor } from './editor';
import { EditorMessageService } from './message-service';

async function openEditor(inputs: Record<string, unknown> = {}) {
  const { fixture, screen } = await openScreen(KelNgUiEditor, inputs);
  const host: HTMLElement = fixture.nativeElement;
  return { host, editor: screen, area: host.querySelector('.editor-textarea') as HTMLElement };
}

describe('the editor', () => {
  beforeEach(() => void setUpScreen({}));

  it('lets an input override its key in `config`, and keeps the defaults for the next editor', async () => {
    const first = await openEditor({
      config: { height: '15rem' },
      height: '300px',
      placeholder: 'A',
    });
    expect([first.area.style.height, first.area.getAttribute('aria-label')]).toEqual([
      '300px',
      'A',
    ]);
    expect((await openEditor()).host.textContent).toContain('Enter text here...');
  });

  it("cleans a new value, and doesn't write the same one again", async () => {
    const { host, editor, area } = await openEditor();
    editor.writeValue('<b onclick="alert(1)">a</b>');
    const written = area.firstChild;
    editor.writeValue('<b>a</b>');
    await settle();
    expect(area.firstChild).toBe(written);
    expect(host.querySelector('.show-placeholder')).toBeNull();

    editor.writeValue('<br>');
    await settle();
    expect(area.innerHTML).toBe('');
    expect(host.querySelector('.show-placeholder')).not.toBeNull();
  });
});

it('clears a message after seven seconds', () => {
  vi.useFakeTimers();
  const messages = new EditorMessageService();
  const seen: string[] = [];
  messages.getMessage().subscribe((text) => seen.push(text));
  messages.sendMessage('a');
  vi.advanceTimersByTime(6999);
  expect(seen).toEqual(['a']);
  vi.advanceTimersByTime(1);
  vi.useRealTimers();
  expect(seen).toEqual(['a', '']);
});
