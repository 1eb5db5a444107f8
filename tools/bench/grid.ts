import type { Page } from '@playwright/test';
import { localPeople } from '../../src/app/sample/tables/local-people';
import type { Bench } from '../bench-frame/bench';
import { fetchRival } from '../bench-frame/rivals';
import { IDLE_PORTAL, type Visit } from '../bench-frame/visit';

const OURS = '#local-grid';
const OUR_ROWS = `${OURS} tbody`;

interface Line {
  /** Runs before the time is measured. */
  prepare?: (page: Page) => Promise<void>;
  /** `ours` and `theirs` are scripts that run in the page. */
  ours: string;
  theirs: string;
}

const element = (selector: string) => `document.querySelector(${JSON.stringify(selector)})`;

const sort = (label: string, colId: string): Line => ({
  ours: `${element(`${OURS} th[aria-label="${label}"] .label button`)}.click()`,
  theirs: `grid.applyColumnState({ state: [{ colId: '${colId}', sort: 'asc' }] })`,
});

const filter = (label: string, text: string, model: object): Line => ({
  ours: `Object.assign(${element(`${OURS} [aria-label="Filtrar ${label}"]`)}, { value: '${text}' })
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))`,
  theirs: `grid.setFilterModel(${JSON.stringify(model)})`,
});

const LINES: Record<string, Line> = {
  'sort by text': sort('Nome', 'name'),
  'sort by number': sort('Saldo', 'balance'),
  'sort by date': sort('Desde', 'since'),
  'filter by "contains"': filter('Nome', 'molde', { name: { type: 'contains', filter: 'molde' } }),
  'filter by ">"': {
    ...filter('Saldo', '2000', { balance: { type: 'greaterThan', filter: 2000 } }),
    async prepare(page) {
      await page.locator(OURS).getByLabel('Condição para Saldo').click();
      await page.getByRole('option', { name: '> maior que' }).click();
    },
  },
};

/**
 * Milliseconds from `action` until the property `change` of the element `rows` has another value
 * and the element is laid out.
 */
async function timeOf(page: Page, action: string, rows: string, change = 'textContent') {
  await page.evaluate(`new Promise((idle) => setTimeout(() => requestIdleCallback(idle), 300))`);
  return page.evaluate<number>(`new Promise((done) => {
    const rows = ${element(rows)};
    const before = rows.${change};
    new MutationObserver((_, observer) => {
      if (!rows.textContent || rows.${change} === before) return;
      observer.disconnect();
      rows.getBoundingClientRect();
      done(performance.now() - start);
    }).observe(rows, { subtree: true, childList: true, characterData: true });
    const start = performance.now();
    ${action};
  })`);
}

/** Opens the table again. Its rows are then new, so nothing has been read or sorted in advance. */
async function reopen(visit: Visit) {
  await visit.open('config', `${IDLE_PORTAL} app-config`);
  await visit.open('Amostras/TabelaLocal', `${IDLE_PORTAL} ${OUR_ROWS} tr`);
}

async function reopenRival(page: Page) {
  await page.evaluate(`globalThis.grid?.destroy();
    globalThis.grid = agGrid.createGrid(document.querySelector('div'), {
      rowData: ${JSON.stringify(localPeople())},
      columnDefs: ['code', 'name', 'team', 'balance', 'since'].map((field) => ({ field })),
      defaultColDef: { filter: true, floatingFilter: true },
      pagination: true,
      paginationPageSize: 10,
      paginationPageSizeSelector: false,
      accentedSort: true,
      animateRows: false,
    }); 0`);
  await page.locator('.ag-row .ag-cell').first().waitFor();
}

async function median(runs: number, measure: () => Promise<number>): Promise<number> {
  const times: number[] = [];
  while (times.length < runs) times.push(await measure());
  return Number(times.sort((a, b) => a - b)[runs >> 1].toFixed(1));
}

async function openRival(bench: Bench): Promise<Page | undefined> {
  const modules = fetchRival('AG Grid Community', 'ag-grid-community@36.3.0');
  if (!modules) return undefined;
  const page = await bench.browser.newPage();
  await page.setContent('<div style="height: 600px"></div>');
  await page.addScriptTag({ path: `${modules}/ag-grid-community/dist/ag-grid-community.min.js` });
  return page;
}

async function compare(bench: Bench, visit: Visit) {
  const rival = await openRival(bench);
  const table: Record<string, object> = {};
  for (const [name, { prepare, ours, theirs }] of Object.entries(LINES)) {
    table[name] = {
      'ours, ms': await median(bench.options.runs, async () => {
        await reopen(visit);
        await prepare?.(visit.page);
        return timeOf(visit.page, ours, OUR_ROWS);
      }),
      ...(rival && {
        'AG Grid Community, ms': await median(bench.options.runs, async () => {
          await reopenRival(rival);
          return timeOf(rival, theirs, '[role=rowgroup]:has(.ag-row .ag-cell)');
        }),
      }),
    };
  }
  await rival?.close();
  console.log('10,000 local rows, 10 to a page:');
  console.table(table);
}

async function longPage(visit: Visit): Promise<number> {
  await reopen(visit);
  await visit.page.locator(OURS).getByLabel('Resultados').click();
  const choose = `${element('mat-option:last-child')}.click()`;
  return timeOf(visit.page, choose, OUR_ROWS, 'childElementCount');
}

export default async function (bench: Bench) {
  await bench.visit(
    async (visit) => {
      // Don't store how the table is sorted: it would open sorted before the next measurement.
      visit.hr.acme.uiConfig['datatablePrefs'] = false;
      await visit.signIn();
      await compare(bench, visit);
      const time = await median(bench.options.runs, () => longPage(visit));
      console.log(`Showing a page of 2,500 rows: ${time} ms`);
    },
    { distant: false },
  );
}
