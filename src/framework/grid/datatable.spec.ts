import type { HttpRequest } from '@angular/common/http';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { GuidedTour } from '@core/tour/tour-step';
import { CustomNumericPipe } from '@framework/pipes/display-pipes';
import { httpError, ok, refused, settle, setUpClient, shownMessage } from '@testing/test-client';
import { lateReply, openScreen } from '@testing/test-views';
import { KelNgUiDatatableComponent } from './datatable';
import { DatatableService } from './datatable-service';
import type { DatatableAction } from './rules/grid-config';
import { operatorTable } from './rules/operators';

const page = (...names: string[]) =>
  ok({ records: names.map((A) => ({ A, B: 'b', FW_GRID_ROWS: '45' })) });
const stored = (GRID: object) => ok({ GRID: { ID: '4', ...GRID }, COLUMNS: [] });
const setOf = (ID: string, NAME: string) => ({
  ID,
  NAME,
  FILTER: JSON.stringify({ rules: [{ field: 'A', op: 'cn', data: '%ab%' }] }),
});

function setUp() {
  const { server } = setUpClient({ datatablePrefs: true }, [DatatableService]);
  TestBed.inject(DatatableService).setRowsService('rows', {});
  server.on('rows', page('a')).on('get_usr_prefs_grid?', ok({})).on('ftemp', ok({}));
  server.on('save_grid_prefs', stored({}));
  const queries = () =>
    server.requestsTo('rows').map(({ url }) => decodeURIComponent(url.split('?')[1]));
  const saved = (field: string, path = 'save_grid_prefs') =>
    server.requestsTo(path).map(({ body }) => (body as FormData).get(field));
  return { server, queries, saved };
}

function openGrid(inputs: Record<string, unknown> = {}) {
  const columnsConfig = ['A', 'B'].map((prop) => ({ prop, name: prop }));
  return openScreen(KelNgUiDatatableComponent, { columnsConfig, ...inputs });
}

/** Gives the grid its own element name, which `keepFocus` looks for. TestBed would use a `div`. */
@Component({
  imports: [KelNgUiDatatableComponent],
  template: `<kel-ng-ui-datatable
    [columnsConfig]="[{ prop: 'A', name: 'A' }]"
    [interfaceConfig]="{ drawerStartOpen: true }"
  />`,
})
class InItsHost {}

const all = (selector: string) => [...document.querySelectorAll<HTMLInputElement>(selector)];
const texts = (selector: string) => all(selector).map((one) => one.textContent.trim());
const firstCells = () => texts('tbody .cell:nth-last-child(2)');
const header = (prop: string) => all(`[aria-label="Filtrar ${prop}"]`)[0];

async function press(selector: string, index = 0) {
  all(selector)[index].click();
  await settle();
}

function enter(box: HTMLInputElement, text: string, event: Event) {
  box.value = text;
  box.dispatchEvent(event);
}

async function filter(prop: string, text: string) {
  enter(header(prop), text, new KeyboardEvent('keydown', { key: 'Enter' }));
  await settle();
}

async function tourPast(...steps: string[]) {
  for (const step of steps) {
    TestBed.inject(GuidedTour).send(`datatable-${step}`, 'next');
    await settle();
  }
}

const sortBy = (index: number) => press('th .label button', index);
const confirm = () => press('[data-tour-step=datatable-dialog-confirm]');

afterEach(() => vi.useRealTimers());

describe('rows', () => {
  it('shows the reply to the latest request, and a progress bar until then', async () => {
    const { server, queries } = setUp();
    await openGrid();
    const [first, second] = [lateReply(), lateReply()];
    server.on('%25x', () => first.reply).on('A%20desc', () => second.reply);
    await sortBy(0);
    await filter('A', 'x');
    await sortBy(0);
    first.answer(page('old'));
    await settle();
    expect([firstCells(), all('mat-progress-bar').length]).toEqual([['a'], 1]);

    second.answer(page('new'));
    await settle();
    expect([firstCells(), all('mat-progress-bar').length]).toEqual([['new'], 0]);
    expect(
      queries()
        .at(-1)
        ?.match(/parr_order=[^&]*/g),
    ).toEqual(['parr_order=A desc']);
  });

  it('shows an error after a failure, keeps the stored page, and can try again', async () => {
    const { server, saved } = setUp();
    server.on('get_usr_prefs_grid?', stored({ PAGE_NUMBER: '3' })).on('rows', httpError(0));
    const { screen } = await openGrid();
    expect(texts('.kel-state p')).toEqual(['Não foi possível carregar a lista.']);

    const counts: number[] = [];
    screen.rowsChange.subscribe((count) => counts.push(count));
    await press('.kel-state button');
    server.on('rows', page('a'));
    await press('.kel-state button');
    expect(counts).toEqual([0, 1]);
    expect(texts('.count')).toEqual(['21 - 30 de 45']);
    expect(saved('pv_page_number')).toEqual([]);
  });

  it('shows the first page if the stored one is past the end', async () => {
    const { server, saved } = setUp();
    server.on('get_usr_prefs_grid?', stored({ PAGE_NUMBER: '9' })).on('pv_nr_page=9', page());
    await openGrid();
    expect([firstCells(), saved('pv_page_number')]).toEqual([['a'], ['1']]);
  });

  it('asks once for a list that it filters itself, and again only at a reload', async () => {
    const { server, queries } = setUp();
    server.on('rows', page('b', 'ab', 'c'));
    const { screen } = await openGrid({
      interfaceConfig: { localFiltering: true },
      sortsConfig: [{ prop: 'A', dir: 'asc' }],
    });
    await filter('A', 'b');
    expect([firstCells(), queries().length]).toEqual([['ab', 'b'], 1]);

    server.on('rows', page('bb', 'c'));
    screen.reload();
    await sortBy(0);
    expect([firstCells(), queries().length]).toEqual([['bb'], 2]);
  });

  it('hands the selection and single rows to the actions that are offered', async () => {
    const { server } = setUp();
    server.on('rows', page('a', 'b'));
    const done: unknown[] = [];
    const action = {
      id: 'x',
      label: 'X',
      event: 'x',
      eventFunc: (_: unknown, on: unknown) => done.push(on),
    };
    const onlyB: DatatableAction = { ...action, displayFunc: (row) => row['A'] === 'b' };
    await openGrid({
      tableConfig: { checkboxType: 'single' },
      columnsConfig: [{ prop: 'A', name: 'A', headerCheckboxable: true }],
      globalActionsConfig: [action],
      rowActionsConfig: [onlyB],
    });
    await press('[type=checkbox]', 1);
    await press('[type=checkbox]', 0);
    await tourPast('globalaction-x', 'rowmenu-1', 'rowmenu-1-x');
    expect(done).toMatchObject([[{ A: 'a' }], { A: 'b' }]);
    expect(all('[data-control=actions]')).toHaveLength(1);
  });

  it("selects only the current page with the header's checkbox", async () => {
    setUp();
    const localData = Array.from({ length: 12 }, (_, A) => ({ A }));
    const { screen } = await openGrid({ localData, tableConfig: { selectionType: 'checkbox' } });
    await press('thead [type=checkbox]');
    expect(screen.selectedRows()).toEqual(localData.slice(0, 10));
  });
});

it('lets its host filter, sort and select in the place of the user', async () => {
  const { queries } = setUp();
  const displayFunc = (rows: unknown[]) => rows.length > 0;
  const { screen } = await openGrid({ globalActionsConfig: [{ id: 'x', displayFunc }] });
  screen.updateActivePrefs({ prop: 'B', order: 'desc' }, false);
  screen.updateActiveFilters(screen.getColumnFilter('B'), 'y', undefined, false);
  await settle();
  screen.clearActiveFilters(false);
  await settle();
  screen.enterColumnFilter('gone', 'x');
  screen.enterColumnFilter('A', 'x');
  await settle();
  expect(queries().slice(1)).toEqual([expect.stringMatching(/%x%.*parr_order=B desc/)]);
  const { index } = screen.getColumnFilter('A');
  screen.attachFilter(screen.updateColumnFilter(index, 'y')!, index);
  await settle();
  expect(screen.activeFilters().map(({ value }) => value)).toEqual(['y']);
  expect([header('A').value, screen.hasDisplayedActions()]).toEqual(['y', false]);

  screen.onSelect([...screen.rows()]);
  expect(screen.hasDisplayedActions()).toBe(true);
  screen.clearActiveFilters();
  await settle();
  expect([header('A').value, screen.activeFilters(), screen.selectedRows()]).toEqual(['', [], []]);
});

describe('filter fields', () => {
  it('apply when they are left, unless nothing has changed', async () => {
    const { queries } = setUp();
    await openGrid();
    enter(header('A'), '', new Event('blur'));
    enter(header('B'), 'x', new Event('blur'));
    enter(header('B'), 'x', new Event('blur'));
    await settle();
    expect([queries().length, all('.filter').length]).toEqual([2, 1]);

    // Enter and Tab may both come before the field is rendered again.
    enter(all('.filter input')[0], 'y', new KeyboardEvent('keydown', { key: 'Enter' }));
    enter(all('.filter input')[0], 'y', new Event('blur'));
    await settle();
    expect([queries().length, header('B').value]).toEqual([3, 'y']);
  });

  it('of a number column accept any notation, and keep showing an invalid text', async () => {
    const { queries } = setUp();
    const internalPipe = new CustomNumericPipe();
    await openGrid({ columnsConfig: [{ prop: 'N', name: 'N', type: 'number', internalPipe }] });
    for (const text of ['1.234,50 €', '1.234,5 x']) await filter('N', text);
    expect(queries().slice(1)).toEqual([
      expect.stringContaining('parr_value=%1234,5%'),
      expect.stringContaining('parr_value=%1234,5%'),
    ]);
    expect([header('N').value, header('N').ariaInvalid]).toEqual(['1.234,5 x', 'true']);
  });

  it('of a date column accept days and years, and those of a text column ignore outer spaces', async () => {
    const { queries } = setUp();
    const op = operatorTable().find(({ name }) => name === '<')!;
    const { screen } = await openGrid({
      columnsConfig: [
        { prop: 'D', name: 'D', type: 'date' },
        { prop: 'A', name: 'A' },
      ],
    });
    await filter('D', '2021/3/5');
    expect(queries().at(-1)).toContain('parr_value=%2021-03-05%');
    screen.updateActiveFilters(screen.getColumnFilter('D'), '', op);
    await settle();
    for (const text of ['2020, 2021/3/5', 'abc']) await filter('D', text);
    expect([header('D').value, header('D').ariaInvalid]).toEqual(['abc', 'true']);
    await filter('A', ' x ');
    expect(queries().at(-1)).toMatch(/parr_value=2020,2021-03-05&.*parr_value=%x%/);
  });

  it('leave the focus in the column search, with its list closed, when the last chip goes', async () => {
    setUp();
    await openScreen(InItsHost);
    await filter('A', 'x');
    all('.remove')[0].focus();
    await press('.remove');
    const search = all('.searches input')[0];
    expect([document.activeElement === search, search.ariaExpanded]).toEqual([true, 'false']);
  });

  it('each wait for a pause in typing, but apply nothing after they are cleared', async () => {
    const { queries } = setUp();
    await openGrid({ interfaceConfig: { filterByTimeout: true } });
    vi.useFakeTimers();
    enter(header('A'), 'x', new Event('keyup'));
    await vi.advanceTimersByTimeAsync(900);
    enter(header('B'), 'y', new Event('keyup'));
    await vi.advanceTimersByTimeAsync(1100);
    expect(queries().at(-1)).toMatch(/%x%.*%y%/);

    enter(header('A'), 'xz', new Event('keyup'));
    all('.remove')[0].click();
    await vi.advanceTimersByTimeAsync(2000);
    expect([queries().at(-1)?.includes('%x'), header('A').value]).toEqual([false, '']);
  });
});

describe('preferences', () => {
  it('wait for the id of the first save, and keep it when a save fails', async () => {
    const { server, saved } = setUp();
    const first = lateReply();
    server.on('save_grid_prefs', () => first.reply);
    await openGrid();
    await sortBy(0);
    await sortBy(1);
    server.on('save_grid_prefs', httpError(500));
    first.answer(stored({}));
    await settle();
    await sortBy(1);
    expect(saved('pv_id')).toEqual(['', '4', '4']);
    expect(saved('pv_sortcolumn')).toEqual(['A asc', 'B asc', 'B desc']);
  });

  it.each([httpError(0), { error: 'x' }])('never overwrite unreadable ones: %#', async (reply) => {
    const { server, saved } = setUp();
    server.on('get_usr_prefs_grid?', reply);
    await openGrid();
    await sortBy(0);
    expect([firstCells(), saved('pv_id')]).toEqual([['a'], []]);
  });
});

describe('saved sets', () => {
  async function saveNewSetNamed(name: string) {
    await filter('B', 'x');
    enter(all('.sets input')[0], name, new Event('input'));
    await tourPast('template-add');
    await confirm();
  }

  it('keep their own id if names repeat, and clear their filters when removed', async () => {
    const { server, queries } = setUp();
    server.on('get_usr_prefs_grid_ftemp', ok({ TEMPLATES: setOf('1', 'Meu') }));
    server.on('set_usr', ok({ TEMPLATES: [setOf('1', 'Meu'), setOf('2', 'Meu')] }));
    await openGrid();
    await saveNewSetNamed('Meu');
    await tourPast('template-remove');
    await confirm();
    expect(server.requestsTo('del_usr').map(({ url }: HttpRequest<unknown>) => url)).toEqual([
      expect.stringContaining('pv_id=2&'),
    ]);
    expect([header('B').value, queries().at(-1)?.includes('parr_filters')]).toEqual(['', false]);
  });

  const openName = () => all('kel-filter-dialog input').map(({ value }) => value);

  it.each([
    [refused('Sem espaço'), 'Sem espaço'],
    [null, 'possível confirmar se ficou registado'],
    [ok({}), 'possível confirmar se ficou registado'],
  ])('keep their chips and the dialog when the save is not confirmed: %j', async (reply, told) => {
    setUp().server.on('set_usr', reply);
    await openGrid();
    await saveNewSetNamed('Meu');
    expect(await shownMessage()).toContain(told);
    expect([all('.filter input')[0].value, openName()]).toEqual(['x', ['Meu']]);
  });

  it('count as saved if only the reply was lost', async () => {
    const { server } = setUp();
    await openGrid();
    server.on('get_usr_prefs_grid_ftemp', ok({ TEMPLATES: setOf('2', 'Meu') }));
    server.on('set_usr', httpError(504));
    await saveNewSetNamed('Meu');
    expect([openName(), all('.sets input')[0].value]).toEqual([[], 'Meu']);
    await tourPast('template-remove');
    await confirm();
    expect(server.requestsTo('del_usr')[0].url).toContain('pv_id=2&');
  });

  it('are not said to be removed while the server still lists them', async () => {
    setUp().server.on('ftemp', ok({ TEMPLATES: setOf('1', 'Meu') }));
    await openGrid();
    await tourPast('filters-template', 'template-remove');
    await confirm();
    expect(await shownMessage()).toContain('possível confirmar se ficou registado');
    expect(all('.filter')).toHaveLength(1);
  });

  it('replace the header filters, and keep the sort', async () => {
    const { server, queries } = setUp();
    server.on('ftemp', ok({ TEMPLATES: setOf('1', 'Meu') }));
    await openGrid();
    await filter('B', 'x');
    await sortBy(1);
    await tourPast('filters-template');
    expect(queries().at(-1)).toMatch(
      /^parr_filters=A&parr_value=%ab%&parr_op=like&parr_order=B asc&pv/,
    );
    expect([header('B').value, all('.filter input')[0].value]).toEqual(['', 'ab']);
  });
});
