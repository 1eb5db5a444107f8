import { FormControl } from '@angular/forms';
import { showInput } from '@testing/show-input';
import { SelectBox } from './select-box';

it('opens once its items have come, if it was pressed before and still has the focus', async () => {
  const controller = new FormControl();
  const { host, set, options } = await showInput(SelectBox, { controller, items: [] });
  const select = host.querySelector<HTMLElement>('mat-select')!;
  for (const [leaves, shown] of [
    [true, []],
    [false, ['Manhã', 'Noite']],
  ] as const) {
    await set({ items: [] });
    select.focus();
    select.click();
    if (leaves) select.blur();
    await set({ items: ['Manhã', 'Noite'] });
    expect(options()).toEqual(shown);
  }
});
