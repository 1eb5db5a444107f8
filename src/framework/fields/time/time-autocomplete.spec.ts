import { FormControl } from '@angular/forms';
import { settle, setUpClient } from '@testing/test-client';
import { showInput } from '@testing/show-input';
import { waitFor } from '@testing/wait-for';
import { ValidatorMessageStore } from '@framework/view-config/validation/validator-message-store';
import { KelNgUiTimeAutocomplete } from './time-autocomplete';

async function open(value = '') {
  setUpClient();
  const controller = new FormControl(value);
  return { controller, ...(await showInput(KelNgUiTimeAutocomplete, { controller })) };
}

describe('the time input', () => {
  it.each([
    ['7', '7', ['07:00', '07:30', '17:00', '17:30']],
    ['3', '3', ['03:00', '03:30', '13:00', '13:30', '23:00', '23:30']],
    ['07', '07:', ['07:00', '07:30']],
    ['07:30', '07:30', []],
    ['07h3', '07:3', ['07:30']],
    ['930', '930', []],
    ['25', '25', []],
    ['x', 'x', []],
    ['12:3x', '12:3x', []],
  ])('shows "%s" as "%s" while it is typed, and offers %j', async (keys, text, suggestions) => {
    const { write, box, options } = await open();
    await write(keys);
    expect([box().value, options()]).toEqual([text, suggestions]);
  });

  it('gives its control the time at once, but emits it only after a pause', async () => {
    const { controller, write, box } = await open();
    const told: unknown[] = [];
    controller.valueChanges.subscribe((time) => told.push(time));
    await write('9');
    expect([controller.value, told]).toEqual(['09:00', []]);
    await waitFor(() => expect(told).toEqual(['09:00']));
    await write(':45');
    expect(told).toEqual(['09:00']);
    box().blur();
    expect(told).toEqual(['09:00', '09:45']);
  });

  it('does not bring back a colon that was erased', async () => {
    const { write, type, box } = await open();
    await write('07');
    await type('07');
    expect(box().value).toBe('07');
    await write('45');
    expect(box().value).toBe('0745');
  });

  it.each([
    ['930', '09:30'],
    ['17', '17:00'],
    ['7,5', '07:30'],
    ['25', '25'],
    ['17:3', '17:3'],
    ['', ''],
  ])('left with "%s" typed, holds "%s"', async (typed, held) => {
    ValidatorMessageStore.messages.set([{ type: 'pattern', errorMessage: 'Escreva HH:mm' }]);
    const { controller, write, box } = await open();
    await write(typed);
    const error = () => document.querySelector('mat-error')?.textContent.trim();
    expect(error()).toBeUndefined();
    box().blur();
    await settle();
    expect([controller.value, box().value]).toEqual([held, held]);
    expect(error()).toBe(held === typed && typed ? 'Escreva HH:mm' : undefined);
  });

  it.each([
    ['09:00', [0, 5]],
    ['17:3', [2, 2]],
  ])('with "%s", the first click selects %j, and the next nothing', async (text, selected) => {
    const { box } = await open(text);
    const press = () => {
      box().dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
      box().focus();
      box().setSelectionRange(2, 2);
      box().click();
      return [box().selectionStart, box().selectionEnd];
    };
    expect([press(), press()]).toEqual([selected, [2, 2]]);
  });

  it('keeps a stored text if the user only passes through the box', async () => {
    const { controller, enter, box } = await open('9');
    await enter();
    box().blur();
    expect([controller.value, controller.valid]).toEqual(['9', true]);
  });

  it('reports what Enter takes, and an empty box that is left', async () => {
    const { fixture, write, type, press, box } = await open();
    const reported: string[] = [];
    fixture.componentInstance.valueChange.subscribe((time) => reported.push(time));
    await write('3');
    await press('Enter');
    // Here, Enter comes before the suggestions are rendered.
    void type('08:00');
    await press('Enter');
    await type('');
    box().blur();
    expect(reported).toEqual(['03:00', '08:00', '']);
  });
});
