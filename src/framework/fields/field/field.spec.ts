import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { of } from 'rxjs';
import { GuidedTour } from '@core/tour/tour-step';
import { setUpClient, settle, TEST_ENV } from '@testing/test-client';
import { showInput, textsIn } from '@testing/show-input';
import { KelNgUiField } from './field';

const ITEMS = [
  { id: 1, name: 'Ana' },
  { id: 2, name: 'Rui' },
  { id: 2, name: 'Rita' },
];
type Item = (typeof ITEMS)[0];
const showFunction = ({ name }: Item) => name;
const configSelect = {
  listOfValues: ITEMS,
  showFunction,
  compareFunction: (a: Item, b: Item) => a.id === b.id,
};
const lookUp = { filterMode: 'local', showFunction, valueValidator: 'id', descValidator: 'name' };

async function open(type: string, value: unknown, inputs: Record<string, unknown> = {}) {
  const controller = new FormControl(value);
  const shown = await showInput(KelNgUiField, {
    id: 'campo',
    context: {},
    controller,
    type,
    isVisible: true,
    isEditable: false,
    isRequired: false,
    placeholder: 'Campo',
    configInput: {},
    configCheck: {},
    configSelect,
    configAuto: { ...lookUp, getValues: () => of(ITEMS) },
    configChips: { ...lookUp, listOfValues: of(ITEMS.slice(0, 2)), selectedList: [] },
    ...inputs,
  });
  return { controller, ...shown };
}

describe('the field', () => {
  let config: ReturnType<typeof setUpClient>['config'];
  beforeEach(async () => {
    await TestBed.configureTestingModule({ imports: [KelNgUiField] }).compileComponents();
    ({ config } = setUpClient());
  });
  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['number', 0, '0'],
    ['text', '', 'bar'],
    ['select', { id: 2 }, 'Rui, Rita'],
    ['select', { id: 9 }, ''],
    ['radio', '', 'bar'],
    ['auto', { id: 1 }, 'Ana'],
    ['chips', [{ id: 2 }, { id: 1 }], 'Rui, Ana'],
    ['chips', '', 'bar'],
    ['domainSelect', { value: 'S', meaning: 'Sim' }, 'Sim'],
    ['list', ['a', 'b'], 'ab'],
    ['unknown', 'x', ''],
  ])('reads %s with %j as "%s"', async (type, value, expected) => {
    const { host } = await open(type, value, { viewValue: value });
    const shown = host.querySelector('#campo .kel-no-value') ? ['bar'] : textsIn(host, '#campo');
    expect(shown).toEqual([expected]);
  });

  it.each([
    ['auto', false, false, []],
    ['auto', true, false, ['view-field', 'kel-action-button']],
    ['auto', true, true, ['div', 'kel-action-button']],
    ['select', true, false, ['view-field']],
    ['text', false, true, ['div']],
    ['list', false, true, []],
  ])('shows of %s, visible %s and editable %s: %j', async (type, isVisible, isEditable, parts) => {
    const addFunction = { icon: 'add', event() {} };
    const { host } = await open(type, '', { isVisible, isEditable, addFunction });
    const seen = [...host.querySelectorAll(':scope > :not([hidden])')];
    expect(seen.map(({ localName }) => localName)).toEqual(parts);
  });

  it.each(['text', 'textarea', 'color', 'select', 'radio', 'check', 'time', 'auto', 'chips'])(
    'requires a value of %s for as long as it is told to',
    async (type) => {
      const { controller, set } = await open(type, '', { isEditable: true, isRequired: true });
      expect(controller.errors).toEqual({ required: true });
      await set({ isRequired: false });
      expect(controller.errors).toBeNull();
    },
  );

  it.each([
    ['1.234,56 €', '1234.56', '1234,56', null],
    ['1.234', '1.234', '1.234', { numberUnclear: { ways: '1234 ou 1,2340' } }],
    ['7,5', 7.5, '7,5', null],
    ['', '', '', null],
  ])('takes "%s" for the number %s', async (typed, value, shown, errors) => {
    const { controller, box, type } = await open('number', 7.5, { isEditable: true });
    expect([controller.value, box().value]).toEqual([7.5, '7,5']);
    await type(typed);
    box().dispatchEvent(new Event('change'));
    expect([controller.value, box().value, controller.errors]).toEqual([value, shown, errors]);
  });

  it.each([
    ['the blank that a phone has added', 'ana@b.pt ', 'ana@b.pt'],
    ['the marks around a number from its contacts', '\u202a+351\u00a0912\u202c', '+351 912'],
  ])('takes a text without %s', async (_, typed, text) => {
    const { controller, box, type } = await open('text', '', { isEditable: true });
    await type(typed);
    expect([controller.value, box().value]).toEqual([text, typed]);
    box().dispatchEvent(new Event('change'));
    expect(box().value).toBe(text);
  });

  it('gives a stored text back as it came, once the user has undone their change', async () => {
    const stored = '\u202a912\u202c ';
    const { controller, type } = await open('text', stored, { isEditable: true });
    await type(`${stored}3`);
    expect(controller.value).toBe('912 3');
    await type(stored);
    expect(controller.value).toBe(stored);
  });

  it('keeps a refused number refused when its box is drawn anew', async () => {
    const { controller, set, type } = await open('number', '', { isEditable: true });
    await type('1.234');
    await set({ isEditable: false });
    await set({ isEditable: true });
    expect(controller.invalid).toBe(true);
  });

  it.each([
    ['500 00 00 00', '500000000', null],
    ['5OO', '5OO', { pattern: { requiredPattern: '^[0-9]+$', actualValue: '5OO' } }],
  ])('takes "%s" for the tax number %s', async (typed, value, errors) => {
    const configInput = { isCode: true };
    const { controller, type } = await open('number', '', { isEditable: true, configInput });
    await type(typed);
    expect([controller.value, controller.errors]).toEqual([value, errors]);
  });

  it('counts no blanks in a code', async () => {
    const configInput = { maxLength: 12, isCode: true };
    const { controller, host, type } = await open('text', '', { isEditable: true, configInput });
    await type('PT50 0002 0123');
    expect([controller.value, textsIn(host, 'mat-hint')]).toEqual(['PT5000020123', ['12 / 12']]);
  });

  it('counts, and follows a record that the screen changes in place', async () => {
    const configInput = { maxLength: 9, showOld: false };
    const { host, controller, box } = await open('number', 123456, {
      isEditable: true,
      configInput,
    });
    expect([textsIn(host, 'mat-hint'), box().maxLength]).toEqual([['6 / 9'], -1]);
    Object.assign(configInput, { maxLength: 4, showOld: true });
    controller.setValue(null);
    await settle();
    expect(textsIn(host, 'mat-icon, mat-hint')).toEqual(['rate_review', '0 / 4']);
  });

  it('ends the undecided state in the record', async () => {
    const configCheck = { indeterminate: true };
    const { controller, box, click } = await open('check', false, {
      isEditable: true,
      configCheck,
    });
    expect(box().indeterminate).toBe(true);
    await click('input');
    expect([controller.value, configCheck.indeterminate]).toEqual([true, false]);
  });

  it('lets the tour run even a disabled action', async () => {
    const event = vi.fn();
    await open('auto', '', { addFunction: { label: 'Novo', disabled: true, event } });
    TestBed.inject(GuidedTour).send('campo-add', 'next');
    expect(event).toHaveBeenCalledOnce();
  });

  it.each([
    [true, []],
    [false, [['Errors found: 2\n\nCheck Console']]],
  ])('reports missing inputs; production %s alerts %j', async (production, alerts) => {
    config.setConfigValue('env', { ...TEST_ENV, production });
    const alert = vi.spyOn(window, 'alert').mockImplementation(() => {});
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    await open('text', '', { id: undefined, context: undefined });
    expect(error).toHaveBeenCalledWith('[context] missing');
    expect(alert.mock.calls).toEqual(alerts);
  });
});
