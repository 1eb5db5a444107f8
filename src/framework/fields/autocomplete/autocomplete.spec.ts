import { FormControl, FormGroup } from '@angular/forms';
import { EMPTY, of, Subject, throwError } from 'rxjs';
import { ReadFailure } from '@core/http/read-failure';
import { setUpClient, settle } from '@testing/test-client';
import { showInput, textsIn } from '@testing/show-input';
import { setStoredRecord } from '@framework/view-config/proposals';
import { fieldOf } from '@framework/values/field-of';
import { LookUp } from '@framework/records/look-up';
import { newCodes } from '../control-binding';
import { KelNgUiAutocomplete } from './autocomplete';
import { Suggestions } from './suggestions';

const PT = { id: 'PT', name: 'Portugal' };
const PL = { id: 'PL', name: 'Polónia' };
const ES = { id: 'ES', name: 'Espanha' };
const ILLNESS = { id: '40', name: '40 - Doença' };
const nameOf = ({ name }: typeof PT) => name;

async function open(value: unknown, inputs: Record<string, unknown> = {}) {
  setUpClient();
  const controller = new FormControl(value);
  const shown = await showInput(KelNgUiAutocomplete, {
    controller,
    listOfValues: of([PT, PL, ES]),
    valueValidator: 'id',
    descValidator: 'name',
    showFunction: nameOf,
    ...inputs,
  });
  return { controller, ...shown };
}

/** A search whose replies the test sends by hand. */
function lateSearch() {
  const asked: { term: unknown; reply: Subject<unknown[]> }[] = [];
  const getValues = (term: unknown) => {
    asked.push({ term, reply: new Subject() });
    return asked.at(-1)!.reply;
  };
  const answer = (index: number, items: unknown[]) => (asked[index].reply.next(items), settle());
  return { asked, getValues, answer };
}

describe('the autocomplete', () => {
  const service = (reply: unknown) => ({ filterMode: 'service', getValues: () => reply });
  const byCode = (code: unknown) => of([PT, PL, ES].filter(({ id }) => id === code));

  it.each([
    ['a text with one match', 'ESPAN', {}, ES],
    ['a text with two matches', 'po', {}, 'po'],
    ['a text without match', 'xy', {}, ''],
    ['a bare code', { id: 'PL' }, {}, PL],
    ['an item that the list lacks', { id: 'FR', name: '' }, {}, { id: 'FR', name: '' }],
    ['a text that its own list is asked for', 'ES', { getValues: byCode }, ES],
    ['a search that finds one', '', service(of([ES])), ES],
    ['a search that finds none', PT, service(of([])), ''],
    ['a search that delivers nothing', PT, service(EMPTY), PT],
    [
      'a search that fails',
      { id: 'PL' },
      { getValues: () => throwError(() => new ReadFailure('down')) },
      { id: 'PL' },
    ],
  ])('starts from %s', async (_, stored, inputs, expected) => {
    const { controller } = await open(stored, inputs);
    expect([controller.value, controller.dirty]).toEqual([expected, false]);
  });

  it.each([
    ['nothing, with one to choose', '', [ES], ''],
    ['an item that is no more', PT, [], PT],
    ['a code, among others', { id: 'PL' }, [PT, PL], PL],
    ['a code, while another is found', { id: 'PL' }, [ES], { id: 'PL' }],
    ['a text, while a longer one is found', 'Espan', [ES], 'Espan'],
  ])('chooses nothing by itself in a stored record: %s', async (_, stored, found, expected) => {
    const controller = new FormControl<unknown>(stored);
    setStoredRecord(new FormGroup({ controller }), () => true);
    await open('', { controller, ...service(of(found)) });
    expect(controller.value).toEqual(expected);
  });

  it.each([
    ['', ''],
    ['PT', ES],
  ])('takes the only item once what it depends on is chosen: "%s"', async (country, expected) => {
    const { controller } = await open('', { ...service(of([ES])), dependsOn: () => country });
    expect(controller.value).toEqual(expected);
  });

  it.each([
    ['its own', false],
    ["its screen's", true],
  ])('awaits a single item from %s list, but not after a failed search', async (_, isOfScreen) => {
    const { asked, getValues } = lateSearch();
    const source = isOfScreen ? new Suggestions({ read: getValues }) : undefined;
    const own = { filterMode: 'service', getValues };
    const { controller, host } = await open('', source ? { source, takesOnly: true } : own);
    void source?.ask('');
    await settle();
    expect(controller.valid).toBe(false);
    asked[0].reply.complete();
    await settle();
    expect([controller.value, controller.valid]).toEqual(['', true]);
    expect(textsIn(host, 'mat-error').join()).toContain('Não foi possível procurar');
  });

  it.each([
    ['a code', 'es', 'Tab', {}, ES],
    ['a description', 'polonia', 'Tab', {}, PL],
    ['a description without its code', 'doença', 'Tab', { listOfValues: of([ILLNESS]) }, ILLNESS],
    ['a part of a description', 'Espan', 'Tab', {}, ''],
    ['a text without options', 'xy', 'Escape', {}, ''],
    ['free text', 'xy', 'Tab', { acceptInput: true }, 'xy'],
  ] as const)('is left with %s', async (_, text, key, inputs, expected) => {
    const { controller, type, press } = await open('', inputs);
    await type(text);
    await press(key);
    expect(controller.value).toBe(expected);
  });

  it.each([
    ['tells', 'only its code', { id: 'PL', name: '' }, true],
    ['does not tell', 'its name too', PT, false],
  ])('%s of a failed first search if the value has %s', async (_, _known, value, isTold) => {
    const { controller, host } = await open(value, service(EMPTY));
    expect(host.textContent.includes('Não foi possível procurar')).toBe(isTold);
    expect([controller.value, controller.valid]).toEqual([value, true]);
  });

  it('keeps a stored item when the user only looks in', async () => {
    const stored = { id: 'PT', name: 'Portugal (Açores)' };
    const { controller, enter, press, set, options } = await open(stored);
    await enter();
    await press('Tab');
    await set({ listOfValues: of([ES]) });
    await enter();
    expect(options()).toEqual(['Espanha']);
    await press('Tab');
    expect(controller.value).toBe(stored);
  });

  it('selects the text of a choice on the first click, but no typed or free text', async () => {
    const { controller, set, type, click, box } = await open(PT);
    const marked = async () => {
      box().dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
      box().focus();
      if (box().selectionStart === box().selectionEnd) box().setSelectionRange(2, 2);
      await click('input');
      return box().value.slice(box().selectionStart!, box().selectionEnd!);
    };
    expect([await marked(), await marked(), await marked()]).toEqual(['Portugal', '', '']);
    for (let pick = 0; pick < 2; pick++) {
      await type('es');
      expect(await marked()).toBe('');
      await click('mat-option', 'Espanha');
      expect([await marked(), await marked()]).toEqual(['Espanha', '']);
    }
    await set({ acceptInput: true });
    controller.setValue('12-AB-35');
    expect(await marked()).toBe('');
  });

  it('offers the clear button only after a choice', async () => {
    const { controller, host, box, type, click, options } = await open(ES, { showClearBtn: true });
    expect(host.querySelector('[aria-label=Limpar]')).toBeNull();
    await type('PO');
    expect(options()).toEqual(['Portugal', 'Polónia']);
    await click('mat-option', 'Polónia');
    expect([controller.value, box().value]).toEqual([PL, 'Polónia']);
    controller.markAsPristine();
    await click('[aria-label=Limpar]');
    expect([controller.value, controller.dirty, box().value]).toEqual(['', true, '']);
  });

  it('offers everything once it is emptied, though its screen has read no list', async () => {
    const source = new LookUp<typeof PT>({ code: 'id', text: 'name', read: async () => [PT, ES] });
    const { type, options } = await open(PT, { source });
    await type('');
    expect(options()).toEqual(['Portugal', 'Espanha']);
    await type(' es ');
    expect(options()).toEqual(['Espanha']);
  });

  it('shows only the answer to the latest text', async () => {
    const { asked, getValues, answer } = lateSearch();
    const { controller, type, press, options } = await open(PT, {
      filterMode: undefined,
      getValues,
    });
    await type('e');
    await type('es');
    await answer(2, [ES]);
    await answer(1, [PL]);
    await answer(0, [PT]);
    expect([options(), controller.value]).toEqual([['Espanha'], PT]);
    await press('Tab');
    controller.reset();
    expect(asked.map(({ term }) => term)).toEqual([PT, 'e', 'es', 'Espanha', '']);
  });

  it.each([
    ['local', 'xy', ''],
    ['service', 'es', ES],
  ])('settles a text that was left before the first %s list', async (filterMode, text, value) => {
    const { asked, getValues, answer } = lateSearch();
    const { controller, type, press } = await open('', { filterMode, getValues });
    await type(text);
    await press('Tab');
    await answer(asked.length - 1, [ES]);
    expect(controller.value).toBe(value);
  });

  it.each([
    ['none', []],
    ['another', [ES]],
  ])('keeps free text when the first list is late, and has %s', async (_, found) => {
    const { asked, getValues, answer } = lateSearch();
    const inputs = { filterMode: 'service', getValues, acceptInput: true };
    const { controller, type, press } = await open('', inputs);
    await type('12-AB-35 ');
    await press('Tab');
    await answer(asked.length - 1, found);
    expect(controller.value).toBe('12-AB-35');
  });

  it('keeps the text, and stays invalid, until the reply has arrived', async () => {
    const { asked, getValues, answer } = lateSearch();
    const { controller, type, press } = await open(PL, { filterMode: 'service', getValues });
    await answer(0, [PL]);
    await type('es');
    await press('Tab');
    expect([controller.value, controller.valid]).toEqual([PL, false]);
    await answer(asked.length - 1, [ES, PT]);
    expect([controller.value, controller.valid]).toEqual([ES, true]);
  });

  it('selects nothing from an earlier list on Enter', async () => {
    const { asked, getValues, answer } = lateSearch();
    const { controller, type, press } = await open('', { filterMode: 'service', getValues });
    await answer(0, []);
    await type('p');
    await answer(asked.length - 1, [PT, PL]);
    await type('pl');
    await press('Enter');
    expect(controller.value).toBe('');
    await answer(asked.length - 1, [PL]);
    expect(controller.value).toEqual(PL);
  });

  it.each([
    ['with Enter', ['Enter'], {}],
    ['left after Enter', ['Enter', 'Tab'], {}],
    ['left, where the only item will do', ['Tab'], { takesOnly: true }],
  ] as const)('ignores an earlier list after a failed search: %s', async (_, keys, inputs) => {
    const { asked, getValues, answer } = lateSearch();
    const { controller, type, press } = await open(PT, {
      ...{ filterMode: 'service', getValues },
      ...inputs,
    });
    await type('esp');
    await answer(asked.length - 1, [ES]);
    await type('pol');
    for (const key of keys) await press(key);
    asked.at(-1)!.reply.complete();
    await settle();
    expect(controller.value).toBe(PT);
  });

  it.each([
    ['the only item', [ES], ES],
    ['none of several', [ES, PT], ''],
  ])(
    'selects %s for a text if the user pressed Enter and left before the reply',
    async (_, found, value) => {
      const { asked, getValues, answer } = lateSearch();
      const { controller, type, press, box } = await open('', { filterMode: 'service', getValues });
      await type('esp');
      await press('Enter');
      box().blur();
      await answer(asked.length - 1, found);
      expect(controller.value).toBe(value);
    },
  );

  it('selects nothing if the user presses Enter, then Escape, before the reply', async () => {
    const { asked, getValues, answer } = lateSearch();
    const { controller, type, press } = await open('', { filterMode: 'service', getValues });
    await type('esp');
    await press('Enter');
    await press('Escape');
    await answer(asked.length - 1, [ES]);
    expect(controller.value).toBe('');
  });

  it.each([
    ['po', PT],
    ['POLONIA ', PL],
  ])('selects on Enter the item that "%s" names, or else the first match', async (text, item) => {
    const { controller, type, press } = await open('');
    await type('p');
    await type(text);
    await press('Enter');
    expect(controller.value).toEqual(item);
  });

  it('shows the first hundred of a long list, and the item that the text names', async () => {
    const towns = Array.from({ length: 300 }, (_, id) => ({ id: `${id}`, name: `Vila ${id}` }));
    const { controller, enter, type, press, options } = await open('', { listOfValues: of(towns) });
    const more = 'Há mais. Escreva para procurar.';
    await enter();
    expect(options()).toEqual([...towns.slice(0, 100).map(nameOf), more]);
    await type('vila 2');
    expect(options().slice(-2)).toEqual(['Vila 288', more]);
    await type('vila 250');
    await press('Enter');
    expect(controller.value).toBe(towns[250]);
    await enter();
    expect([...options().slice(0, 2), options().length]).toEqual(['Vila 250', 'Vila 0', 102]);
    expect(textsIn(document, '.mat-mdc-option-active')).toEqual(['Vila 250']);
  });

  it('accepts the full text of an item, though the server finds nothing for it', async () => {
    const getValues = (term: unknown) => of(term === 'pl' ? [PL] : []);
    const shown = ({ id, name }: typeof PT) => `${id} - ${name}`;
    const inputs = { filterMode: 'service', getValues, showFunction: shown };
    const { controller, type, press } = await open('', inputs);
    for (const text of ['pl', 'pl - ', 'pl - polonia']) await type(text);
    await press('Tab');
    expect(controller.value).toEqual(PL);
  });

  it('selects the item if Enter comes just before a quick reply', async () => {
    const { asked, getValues, answer } = lateSearch();
    const { controller, host } = await open('', { filterMode: 'service', getValues });
    await answer(0, []);
    const box = host.querySelector('input')!;
    box.focus();
    box.value = 'pl';
    box.dispatchEvent(new Event('input'));
    box.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    await answer(asked.length - 1, [PL]);
    expect(controller.value).toEqual(PL);
  });

  it.each([
    ['fits nothing', PT, of([ES]), 'Portugal', 'Escolha uma opção da lista (até lá, mantém-se'],
    ['fits nothing', '', of([ES]), '', 'Escolha uma opção da lista'],
    ['could not be searched', PT, EMPTY, 'Portugal', 'Não foi possível procurar'],
    ['could not be searched', '', EMPTY, 'xy', 'Não foi possível procurar'],
  ])('says what became of a text that %s, typed over %j', async (_, former, reply, left, words) => {
    const getValues = (term: unknown) => (term === 'xy' ? reply : Promise.resolve([PT, PL]));
    const { controller, host, type, press, box } = await open(former, {
      filterMode: 'service',
      getValues,
    });
    const errors = () => textsIn(host, 'mat-error').join();
    await type('xy');
    await press('Tab');
    expect([controller.value, box().value]).toEqual([former, left]);
    expect(controller.valid).toBe(left !== 'xy');
    expect(errors()).toContain(words);
    controller.setValue(ES);
    await settle();
    expect([errors(), controller.valid]).toEqual(['', true]);
  });

  it.each([
    ['sends nothing', '<button></button>', 1],
    ['fills in another field', '<fieldset><button></button></fieldset>', 2],
    ['gives the form up', '<button data-gives-up></button>', 2],
  ])(
    'after a typed text without match, the click that leaves the box %s',
    async (_, html, count) => {
      const { type, press } = await open('');
      const place = document.body.appendChild(document.createElement('div'));
      place.innerHTML = html;
      const button = place.querySelector('button')!;
      const pressed = vi.fn();
      button.addEventListener('click', pressed);
      const click = () =>
        button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
      await type('xy');
      await press('Tab');
      click();
      click();
      place.remove();
      expect(pressed).toHaveBeenCalledTimes(count);
    },
  );

  it('drops an unsettled text, with its error, when it is destroyed', async () => {
    const { asked, getValues, answer } = lateSearch();
    const { controller, fixture, type, press } = await open(PT, { filterMode: 'x', getValues });
    await answer(0, [PT]);
    await type('es');
    await press('Tab');
    fixture.destroy();
    await answer(asked.length - 1, [ES]);
    expect([controller.value, controller.valid]).toEqual([PT, true]);
  });

  it.each([
    ['still offers it', of([ES, PT]), PT, true],
    ['lacks it', of([ES]), '', true],
    ['is lost', EMPTY, PT, false],
  ])('asks anew when its scope changes: the new list %s', async (_, reply, value, valid) => {
    let scope = 'old';
    const getValues = () => (scope === 'old' ? of([PT, PL]) : reply);
    const inputs = { filterMode: 'service', getValues, dependsOn: () => scope };
    const { controller, set, options } = await open(PT, inputs);
    scope = 'new';
    await set({ label: 'drawn again' });
    expect([controller.value, controller.valid]).toEqual([value, valid]);
    expect(options()).not.toContain('Polónia');
  });

  it('keeps what depends on a choice through a misprint, but not through an emptied box', async () => {
    const { controller, type, press } = await open(PT);
    const codes: unknown[] = [];
    newCodes(controller, (value) => fieldOf(value, 'id')).subscribe((code) => codes.push(code));
    for (const text of ['Portugl', '', 'portugal ']) await type(text);
    await press('Tab');
    await type('Portugl');
    await press('Tab');
    expect([controller.value, codes]).toEqual([PT, []]);
    await type('');
    await press('Tab');
    expect([controller.value, codes]).toEqual(['', [undefined]]);
  });

  it('leaves typed text alone when the first list is late, and asks again after a failure', async () => {
    const { asked, getValues, answer } = lateSearch();
    const { box, type, options } = await open('', { getValues });
    asked[0].reply.complete();
    await type('e');
    await type('esp');
    await answer(1, [PT, ES]);
    expect([box().value, options(), asked.length]).toEqual(['esp', ['Espanha'], 2]);
  });
});
