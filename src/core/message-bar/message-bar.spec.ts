import { TestBed } from '@angular/core/testing';
import { setUpClient, shownMessage } from '@testing/test-client';
import type { SnackbarData } from './snackbar';
import { MessageBar } from './message-bar';

async function show(data: SnackbarData, locale = 'pt') {
  setUpClient({ locale });
  TestBed.inject(MessageBar).show(data);
  const text = await shownMessage();
  return { text, bar: document.querySelector('kel-ng-http-snackbar')! };
}

describe('the message bar', () => {
  it.each([
    [-2, 'error'],
    [0, 'warning'],
    ['0', 'warning'],
    [3, 'check'],
    [7, ''],
    [undefined, undefined],
  ])('shows status %j with the icon %j', async (status, icon) => {
    const { text, bar } = await show({ message: 'a\n\nb', status: status as number });
    expect(bar.querySelector('.material-icons')?.textContent).toBe(icon);
    expect([text, bar.querySelector('button')]).toEqual(['a\nb', null]);
  });

  it("replaces the server's technical message for a lost session", async () => {
    const { text } = await show({ message: 'Missing authentication', status: -1 });
    expect(text).toBe('A sessão terminou. Entre de novo para continuar.');
  });

  it('replaces the message that shows, and gives the new one its whole time in view', async () => {
    await show({ message: 'a' });
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const barsAfter = (milliseconds: number) => {
      vi.advanceTimersByTime(milliseconds);
      return document.querySelectorAll('kel-ng-http-snackbar').length;
    };
    TestBed.inject(MessageBar).showText('b');
    expect(barsAfter(3000)).toBe(1);
    TestBed.inject(MessageBar).showText('c', 6000);
    expect([barsAfter(5999), barsAfter(1)]).toEqual([1, 0]);

    const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    TestBed.inject(MessageBar).show({ message: 'passing', isPassing: true });
    expect(barsAfter(4000)).toBe(0);
    TestBed.inject(MessageBar).showText('d');
    expect(barsAfter(60_000)).toBe(1);
    isHidden.mockRestore();
    document.dispatchEvent(new Event('visibilitychange'));
    expect([barsAfter(3999), barsAfter(1)]).toEqual([1, 0]);
  });

  it('tells of a report in English', async () => {
    const { text } = await show({ message: '', errorId: 77 }, 'en');
    expect(text).toMatch(/^Unexpected system error.\nReport error number 77, by email to suporte@/);
  });

  it("names a report's number, and runs its action", async () => {
    const event = vi.fn();
    const { text, bar } = await show({
      message: '\n',
      errorId: 77,
      action: { label: 'Ver', event, params: 5 },
    });
    expect(text).toBe(
      'Erro inesperado do sistema.\nReporte a ocorrência registada com o número 77, através do e-mail suporte@tarvelo.example.',
    );
    bar.querySelector('button')?.click();
    expect(event).toHaveBeenCalledWith(5);
  });
});
