import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { EMPTY, of } from 'rxjs';
import { setUpClient, settle } from '@testing/test-client';
import { showInput, textsIn } from '@testing/show-input';
import { KelNgUiChipsAutocomplete } from './chips-autocomplete';

const ANA = { id: 1, name: 'Ana' };
const RUI = { id: 2, name: 'Rui' };
const RITA = { id: 3, name: 'Rita' };

async function open(value: unknown, inputs: Record<string, unknown> = {}) {
  setUpClient();
  const controller = new FormControl(value);
  const shown = await showInput(KelNgUiChipsAutocomplete, {
    controller,
    selectedList: [],
    listOfValues: of([ANA, RUI, RITA]),
    valueValidator: 'id',
    descValidator: 'name',
    showFunction: ({ name }: typeof ANA) => name,
    ...inputs,
  });
  const chips = () => textsIn(shown.host, '.mat-mdc-chip-action-label');
  return { controller, chips, ...shown };
}

describe('the chips', () => {
  it.each([
    ['codes that the list holds', [{ id: '2' }, { id: 9 }, { id: 1 }], {}, [RUI, ANA]],
    ['one value', { id: 3 }, {}, [RITA]],
    ['a search that finds two', [ANA], { getValues: () => of([ANA, RITA]) }, ''],
    ['a search that fails', [ANA], { getValues: () => EMPTY }, [ANA]],
  ])('start from %s', async (_, stored, inputs, expected) => {
    const { controller, chips, enter, press, box } = await open(stored, inputs);
    expect([controller.value, controller.dirty]).toEqual([expected, false]);
    expect(chips()).toEqual([...expected].map((person) => (person as typeof ANA).name));
    await enter();
    await press('Tab');
    box().blur();
    expect(controller.value).toEqual(expected);
  });

  it('tell their form once a look-up has completed them', async () => {
    const form = new FormGroup({ people: new FormControl([{ id: 2 }]) });
    const told = vi.fn();
    form.valueChanges.subscribe(told);
    await open('', { controller: form.controls.people, getValues: () => of([RUI]) });
    expect(told.mock.calls).toEqual([[{ people: [RUI] }]]);
  });

  it('show nobody twice when they start again on their own list', async () => {
    const selectedList = [ANA, RUI];
    const { controller } = await open(selectedList, { selectedList });
    expect(controller.value).toBe(selectedList);
    expect(selectedList).toEqual([ANA, RUI]);
  });

  it('take only offered items, and keep typed text out of the control', async () => {
    const { controller, type, click, options, press, box } = await open([RUI]);
    await type('r');
    expect(options()).toEqual(['Rita']);
    await click('mat-option', 'Rita');
    expect([controller.dirty, box().value]).toEqual([true, '']);
    await type('xy');
    expect(controller.value).toEqual([RUI, RITA]);
    await press('Enter');
    expect([controller.value, box().value]).toEqual([[RUI, RITA], '']);
  });

  it('take what the arrow key moves to, though Material resets the active option later', async () => {
    const { controller, type, press } = await open('');
    await type('r');
    void type('ri');
    TestBed.tick();
    await press('ArrowDown');
    await press('Enter');
    expect(controller.value).toEqual([RITA]);
  });

  it('leave a required control invalid without the last one; disabled, they stay', async () => {
    const { controller, click, host } = await open([RUI], { required: true });
    controller.disable();
    await settle();
    await click('[matChipRemove]');
    expect(controller.value).toEqual([RUI]);
    controller.enable();
    await settle();
    await click('[matChipRemove]');
    expect([controller.value, controller.errors]).toEqual(['', { required: true }]);
    controller.markAsTouched();
    await settle();
    expect(host.querySelector('mat-error')).not.toBeNull();
  });

  it('ask again for a list that failed, once the user types', async () => {
    const getValues = vi.fn(() => of([ANA, RUI])).mockReturnValueOnce(EMPTY);
    const { type, options } = await open('', { getValues });
    await type('r');
    expect(options()).toEqual(['Rui']);
  });

  it('follow a value that the screen sets', async () => {
    const { controller, chips } = await open([RUI]);
    controller.setValue([ANA, RITA]);
    await settle();
    expect(chips()).toEqual(['Ana', 'Rita']);
  });
});
