import { FormControl } from '@angular/forms';
import { setUpClient } from '@testing/test-client';
import { showInput } from '@testing/show-input';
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
