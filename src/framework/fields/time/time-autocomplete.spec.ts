import { FormControl } from '@angular/forms';
import { settle, setUpClient } from '@testing/test-client';
import { showInput } from '@testing/show-input';
import { ValidatorMessageStore } from '@framework/view-config/validation/validator-message-store';
import { KelNgUiTimeAutocomplete } from './time-autocomplete';

async function open() {
  setUpClient();
  const controller = new FormControl('');
  return { controller, ...(await showInput(KelNgUiTimeAutocomplete, { controller })) };
}

describe('the time input', () => {
  it.each([
    [['7'], '7', ['07:00', '07:30', '17:00', '17:30']],
    [['07'], '07:', ['07:00', '07:30']],
    [['07', '07'], '07', ['07:00', '07:30']],
    [['07', '', '08'], '08:', ['08:00', '08:30']],
    [['07', '07::'], '07:', ['07:00', '07:30']],
    [['25'], '', []],
    [['10:60'], '', []],
    [['24:00'], '24:00', []],
    [['x'], '', []],
    [['12:3x'], '12:3x', []],
    [['.:'], '.:', []],
    [['12:3056'], '12:30', []],
  ])('turns %j into "%s"', async (texts, expected, suggestions) => {
    const { controller, type, box, options } = await open();
    for (const text of texts) await type(text);
    expect([controller.value, box().value, options()]).toEqual([expected, expected, suggestions]);
  });

  it('says how to write a time when a text that is none goes, until the next one', async () => {
    ValidatorMessageStore.messages.set([{ type: 'pattern', errorMessage: 'Escreva HH:mm' }]);
    const { type } = await open();
    const error = () => document.querySelector('mat-error')?.textContent.trim();
    await type('25');
    expect(error()).toBe('Escreva HH:mm');
    await type('2');
    expect(error()).toBeUndefined();
  });

  it.each([
    ['17', '17:00', true],
    ['9', '09:00', true],
    ['9:30', '09:30', true],
    ['17:3', '17:3', false],
    ['', '', true],
  ])('left with "%s" typed, holds "%s"', async (typed, held, valid) => {
    const { controller, type, box } = await open();
    await type(typed);
    box().blur();
    await settle();
    expect([controller.value, box().value, controller.valid]).toEqual([held, held, valid]);
  });

  it('leaves alone a stored text that was only passed through', async () => {
    const { controller, enter, box } = await open();
    controller.reset('9');
    await enter();
    box().blur();
    expect([controller.value, controller.valid]).toEqual(['9', true]);
  });

  it('reports the suggestion that Enter takes, and an empty box that is left', async () => {
    const { fixture, type, press, box } = await open();
    const reported: string[] = [];
    fixture.componentInstance.valueChange.subscribe((time) => reported.push(time));
    await type('9');
    await press('Enter');
    await type('');
    box().blur();
    expect(reported).toEqual(['09:00', '']);
  });
});
