import { FormControl } from '@angular/forms';
import dayjs, { type Dayjs } from 'dayjs';
import { settle, setUpClient } from '@testing/test-client';
import { dateMask, ISO_MASK } from '@framework/values/date-formats';
import { showInput } from '@testing/show-input';
import { waitFor } from '@testing/wait-for';
import { KelNgUiDatepicker } from './datepicker';

async function open(value: unknown, inputs: Record<string, unknown> = {}) {
  setUpClient();
  dateMask.set('DD-MM-YYYY');
  const controller = new FormControl(value);
  const held = () => (controller.value as Dayjs).format(ISO_MASK);
  return { controller, held, ...(await showInput(KelNgUiDatepicker, { controller, ...inputs })) };
}

describe('the date picker', () => {
  it.each(['05-03-2012', '2012-03-05', '20120305', new Date(2012, 2, 5)])(
    'shows %s',
    async (stored) => {
      const { box, controller } = await open(stored);
      expect([box().value, controller.valid]).toEqual(['05-03-2012', true]);
    },
  );

  it('shows and keeps a stored text that is no date, until the user empties it', async () => {
    const { box, controller, type } = await open('00-00-1950');
    expect([box().value, controller.value, controller.valid]).toEqual([
      '00-00-1950',
      '00-00-1950',
      true,
    ]);
    await type('');
    expect([box().value, controller.value]).toEqual(['', null]);
  });

  it.each([
    ['31-02-2024', 'matDatepickerParse'],
    ['31-12-2023', 'matDatepickerMin'],
    ['01-01-2025', 'matDatepickerMax'],
  ])('refuses %s', async (text, error) => {
    const { controller, type } = await open('', { min: dayjs('2024-01-01'), max: '2024-12-31' });
    await type(text);
    expect(Object.keys(controller.errors ?? {})).toEqual([error]);
  });

  it('opens its calendar on a click, but not if the user comes by Tab', async () => {
    const { box, click } = await open('', { openOnPress: true });
    box().focus();
    await settle();
    expect(document.querySelector('mat-calendar')).toBeNull();
    await click('input');
    expect(document.querySelector('mat-calendar')).not.toBeNull();
  });

  it.each([
    ['05032026', '05-03-2026'],
    ['5/3/26', '05-03-2026'],
    ['5/3/20', '05-03-2020'],
    ['31/2/26', '31/2/26'],
  ])('left with %s typed, shows %s', async (keys, shown) => {
    const { write, box, controller } = await open('');
    await write(keys);
    box().blur();
    await settle();
    expect([box().value, controller.valid]).toEqual([shown, shown.length === 10]);
  });

  it('reads digits alone, as a phone may commit them', async () => {
    const { write, box } = await open('');
    await write('05032026', { namesKeys: false });
    expect(box().value).toBe('05032026');
    box().blur();
    await settle();
    expect(box().value).toBe('05-03-2026');
  });

  it.each([
    ['05-03-2012', '', ['05-03-2012', '', '']],
    ['', '05032012', ['', '', '']],
    ['', '31/2/26', ['', '', '']],
  ])(
    'with "%s" stored and "%s" typed, three clicks into the box select %j',
    async (stored, typed, marked) => {
      const { box, write } = await open(stored);
      await write(typed);
      const press = () => {
        box().dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
        box().focus();
        if (box().selectionStart === box().selectionEnd) box().setSelectionRange(2, 2);
        box().click();
        return box().value.slice(box().selectionStart!, box().selectionEnd!);
      };
      expect([press(), press(), press()]).toEqual(marked);
    },
  );

  it('counts a click on the selected day as a choice, but not one on its year', async () => {
    const { controller, click } = await open('05-03-2012');
    await click('mat-datepicker-toggle button');
    await click('.mat-calendar-period-button');
    await click('.mat-calendar-body-selected', '2012');
    await click('.mat-calendar-body-selected');
    expect(controller.dirty).toBe(false);
    await click('.mat-calendar-body-selected', '5');
    expect(controller.dirty).toBe(true);
  });

  it.each([
    ['input', '04-03-2012', '', [0, 10]],
    ['mat-datepicker-toggle button', '04-03-2012', '', [0, 10]],
    ['mat-datepicker-toggle button', '', '0403', [5, 5]],
  ])(
    'closes its calendar, opened by the %s at "%s%s", when the user types',
    async (opener, stored, typed, marked) => {
      const { box, click, write } = await open(stored, { openOnPress: true });
      await write(typed);
      box().focus();
      await click(opener);
      await waitFor(() => expect(document.querySelector('mat-calendar :focus')).not.toBeNull());
      const focused = document.activeElement!;
      focused.dispatchEvent(new KeyboardEvent('keydown', { key: '5', bubbles: true }));
      expect(document.activeElement).toBe(box());
      expect([box().selectionStart, box().selectionEnd]).toEqual(marked);
      await waitFor(() => expect(document.querySelector('mat-calendar')).toBeNull());
    },
  );

  it('asks for a date only once the user has left box and calendar', async () => {
    const { box, click, host } = await open('', { openOnPress: true, required: true });
    box().focus();
    await click('input');
    await waitFor(() => expect(document.querySelector('mat-calendar :focus')).not.toBeNull());
    expect(host.querySelector('mat-error')).toBeNull();

    await click('.cdk-overlay-backdrop');
    await waitFor(() => expect(document.querySelector('mat-calendar')).toBeNull());
    expect(document.activeElement).toBe(box());
    expect(host.querySelector('mat-error')).toBeNull();

    box().blur();
    await settle();
    expect(host.querySelector('mat-error')).not.toBeNull();
  });

  it('picks the first of a month, without showing days', async () => {
    const { controller, held, box, click, type } = await open(dayjs('2019-08-15'), {
      startView: 'multi-year',
    });
    await click('mat-datepicker-toggle button');
    await click('.mat-calendar-body-cell', '2021');
    expect(held()).toBe('2021-01-01');
    await click('.mat-calendar-body-cell[aria-label^=mar]');
    expect([held(), box().value, controller.dirty]).toEqual(['2021-03-01', '2021-03', true]);
    expect(document.querySelector('mat-calendar')).toBeNull();
    await type('2020-05');
    expect(held()).toBe('2020-05-01');
  });
});
