import type { Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { fieldOverridesOf } from '../hr-server/data/field-rules';
import type { Disturbance, HrServer, LoggedCall } from '../hr-server/server';
import type { ViewConfig } from '../src/framework/view-config/view-config';
import { appViewConfig } from '../src/shell/view-files';
import { button, openTab, saveButton } from './support/controls';
import { pickFromMenu } from './support/choices';
import { CALENDAR } from './support/calendar';
import { gate } from './support/gate';
import { BUILD, expect, test, type Client } from './support/journey';
import { attach } from './support/scan';
import { ShownForm, type ShownField } from './support/shown-form';

// Two forms that show the same values must send the same request, whatever happened before. The
// first form goes through a random series of changes, some of them undone, while replies are late
// or lost and saves are refused. A fresh form is then filled in with the values of the first one.
// In some series the organisation hides or locks a field. SEEDS=20 tries more series.

interface Kind {
  /** The id of the form's view. */
  view: string;
  login?: string;
  route: string;
  /** Opens the form, once the page is at `route`. */
  open?(page: Page): Promise<void>;
  /** The selector of the form, unless it is in a dialog. */
  root?: string;
  /** The form has steps with buttons of their own, and isn't saved with the floating button. */
  inSteps?: true;
  /** A part of the path of the request that saves the form. */
  path: string;
  /** What the user must do after the click on save, apart from confirming an `alertdialog`. */
  send?(page: Page): Promise<void>;
}

const request = (entry: string, view: string, path: string): Kind => ({
  view: `FenwaGestaoTempo_${view}`,
  route: CALENDAR,
  path,
  async open(page) {
    await page.locator('#float-action-menu').click();
    await page.getByRole('menuitem', { name: entry, exact: true }).click();
  },
});

const record = (page: string, tab: string, view: string, path: string): Kind => ({
  view: `FenwaColaborador_${view}`,
  route: `fenwa/Colaborador/${page}`,
  root: `${view.replace(/[A-Z]/, (letter) => `-${letter.toLowerCase()}`)}-form-mobile`,
  path,
  async open(page) {
    await openTab(page, tab);
    await page.getByRole('switch').click();
    if (page.url().endsWith('Pessoal')) await attach(page);
  },
});

const card = (page: string, tab: string, view: string, path: string): Kind => ({
  view: `FenwaColaborador_${view}`,
  route: `fenwa/Colaborador/${page}`,
  path,
  async open(page) {
    await openTab(page, tab);
    await saveButton(page).click();
  },
});

const travel = (step: string, entry: string, view: string): Kind => ({
  view,
  route: 'fenwa/Despesas/Viagens',
  path: 'set_travel_header',
  async open(page) {
    const card = page.locator('travel-card').filter({ hasText: 'Lisboa - Porto' });
    await pickFromMenu(card, 'Editar');
    await page.locator('mat-step-header', { hasText: step }).click();
    await page.getByRole('button', { name: entry }).click();
  },
  async send(page) {
    await expect(page.getByRole('dialog')).toBeHidden();
    await page.locator('mat-step-header').last().click();
    await button(page, 'Confirmar').click();
    await button(page.getByRole('dialog'), 'Confirmar').click();
  },
});

const periods = (kind: string, view: string, path: string): Kind => ({
  view: `FenwaGestaoTempo_${view}`,
  route: 'fenwa/Amostras/Pedidos',
  inSteps: true,
  path,
  open: (page) => button(page, kind).click(),
});

const EXPENSE = {
  view: 'FenwaExpensesDespesasMobile',
  route: 'fenwa/Despesas/Relatorio',
  root: 'despesa-mobile',
  path: 'set_expenses_mobile',
};
const add = (page: Page) => saveButton(page).click();
const openLine = (type: string) => (page: Page) =>
  page.locator('summary-card button').filter({ hasText: type }).click();

const KINDS: Record<string, Kind> = {
  'a first expense': { ...EXPENSE, login: 'rui', open: add },
  'one more expense': { ...EXPENSE, open: (page) => button(page, 'Adicionar').click() },
  'a stored lunch': { ...EXPENSE, open: openLine('Almoço') },
  'a stored itinerary': { ...EXPENSE, open: openLine('Percurso habitual') },
  'an advance': {
    view: 'FenwaExpenses_Advancement_Form',
    route: 'fenwa/Despesas/Adiantamento',
    root: 'app-advancement-form',
    path: 'set_expenses_advancement',
    open: add,
  },
  'a displacement': {
    view: 'FenwaExpensesDeslocacaoForm',
    route: 'fenwa/Despesas/Relatorio',
    root: 'app-deslocacoes-form',
    path: 'set_expenses_countries',
    async open(page) {
      for (let step = 0; step < 3; step++) await button(page, 'Seguinte').click();
      await button(page, 'Adicionar').click();
    },
  },
  'a leg of a travel': travel(
    'Deslocações',
    'Editar Lisboa - Porto',
    'FenwaExpenses_Set_TravelDisplacement',
  ),
  'a planned expense': travel('Despesas previstas', 'Editar Hotel', 'FenwaExpTravelExpFormMobile'),
  'an open travel': {
    view: 'FenwaExpensesViagensFormMobile',
    route: 'fenwa/Despesas/Viagens',
    root: 'app-viagens-form-mobile',
    inSteps: true,
    path: 'set_travel_header',
    open: (page) =>
      pickFromMenu(page.locator('travel-card').filter({ hasText: 'Lisboa - Porto' }), 'Editar'),
    send: (page) => button(page.getByRole('dialog'), 'Confirmar').click(),
  },
  'the report': {
    view: 'FenwaExpensesRelatorioMobile',
    route: 'fenwa/Despesas/Relatorio',
    root: 'relatorio-form-mobile',
    inSteps: true,
    path: 'set_header',
    open: (page) => button(page, 'Seguinte').click(),
    send: (page) => button(page.getByRole('dialog'), 'CONFIRMAR').click(),
  },
  'tasks in three periods': periods('Tarefa', 'addTask', 'set_tasks'),
  'schedules for three periods': periods('Troca de horário', 'addTrocaHorario', 'set_escalas'),
  holidays: request('Férias', 'addFerias', 'set_holidays'),
  'an absence': request('Ausência', 'addAusencia', 'set_absent'),
  'extra work': request('Trabalho suplementar', 'addTrabalhoSuplementar', 'set_extrawork'),
  'the hour bank': request('Crédito no banco de horas', 'addBhrs', 'set_extrawork'),
  'a task': request('Tarefa', 'addTask', 'set_tasks'),
  'a schedule swap': request('Troca de horário', 'addTrocaHorario', 'set_escalas'),
  'a clocking': request('Marcações em falta', 'addMarcacoes', 'set_marcacoes'),
  'a changed schedule': {
    view: 'TarveloSchedulesForm',
    login: 'manuel',
    route: 'fenwa/GestaoTempo/Horario',
    path: 'set_schedule_change',
    async open(page) {
      await page
        .getByRole('gridcell', { name: /^Beatriz/ })
        .nth(2)
        .click();
      await button(page, 'Alterar horário').click();
    },
  },
  identification: record('Pessoal', 'Identificação', 'identificacao', 'set_prt_cadastros'),
  addresses: record('Pessoal', 'Endereços', 'enderecos', 'set_prt_enderecos'),
  'a bank account': record('Processamento', 'Pagamento', 'pagamento', 'set_prt_cad_venc'),
  'a tax status': record('Processamento', 'Estatuto Fiscal', 'estatutoFiscal', 'set_prt_cad_venc'),
  'a household member': card('Pessoal', 'Agregados', 'agregados', 'set_prt_agregados'),
  'a placement': {
    view: 'FenwaColaborador_colocacao',
    login: 'rui',
    route: 'fenwa/Colaborador/Empresarial',
    path: 'chg_sub_estab',
    async open(page) {
      await openTab(page, 'Colocação');
      await pickFromMenu(page.getByRole('article').first(), 'Editar');
    },
  },
  'a school': card(
    'Pessoal',
    'Estabelecimentos Ensino',
    'EstabelecimentosEnsino',
    'set_prt_cad_estab',
  ),
};

/**
 * By view, the keys of fields that depend on another field. Even while locked, they must follow
 * each change of that field.
 */
const DEPENDENT_KEYS: Record<string, string[]> = {
  FenwaColaborador_identificacao: ['dataEstadoCivil', 'distrito', 'concelho', 'freguesia'],
  FenwaColaborador_agregados: ['statusSesc', 'tpPagSesc'],
  FenwaColaborador_pagamento: ['bic'],
  FenwaGestaoTempo_addFerias: ['dataFim'],
  FenwaGestaoTempo_addAusencia: ['dataFim', 'codigo'],
  FenwaGestaoTempo_addTrabalhoSuplementar: ['dataFim', 'motivo'],
  FenwaGestaoTempo_addBhrs: ['dataFim', 'motivo'],
  FenwaGestaoTempo_addTask: ['dataFim', 'qualificadores'],
  FenwaGestaoTempo_addTrocaHorario: ['trocarHorarioDataFim', 'trocarHorarioTipo'],
  TarveloSchedulesForm: ['dataFim', 'tipo'],
  FenwaExpensesDespesasMobile: ['cambio', 'tipo'],
  FenwaExpensesDeslocacaoForm: ['dataFimDeslocacao', 'numNoitesDeslocacao', 'zonaDeslocacao'],
  FenwaExpensesRelatorioMobile: ['swift'],
  FenwaExpenses_Advancement_Form: ['bicSwift'],
  FenwaExpenses_Set_TravelDisplacement: ['dataEnd'],
  FenwaExpTravelExpFormMobile: ['expCambio'],
};

const SEEDS = Number(process.env['SEEDS'] ?? 1);
const STEPS = 14;
/**
 * About how many fields a series changes in each step of the form. It changes them again and again,
 * as most faults are between two fields that belong together.
 */
const FOCUS = 4;

/** Returns a generator of numbers between 0 and 1. The same seed always gives the same numbers. */
function numbersFrom(seed: number): () => number {
  let state = seed * 2654435761;
  return () => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 0x6d2b79f5) | 0;
    return ((state ^ (state >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Delays or loses replies, and can wait until all others have arrived. */
class NetworkFaults {
  readonly #underWay = new Set<unknown>();
  readonly #held = new Set<() => void>();
  /** Functions that end the disturbances. Some may still be waiting for a request to disturb. */
  readonly #ends: (() => void)[] = [];

  constructor(
    private readonly page: Page,
    private readonly hr: HrServer,
  ) {
    page.on('request', (it) => this.#underWay.add(it));
    page.on('requestfinished', (it) => this.#underWay.delete(it));
    page.on('requestfailed', (it) => this.#underWay.delete(it));
  }

  holdNextRead(): void {
    const { delay, open } = gate();
    // The HR server calls `then` when it delays a request. Before that, nothing counts as held.
    const then: Promise<void>['then'] = (...next) => {
      this.#held.add(open);
      return delay.then(...next);
    };
    this.#disturb({ delay: { then } as Promise<void> });
  }

  loseNextRead(): void {
    this.#disturb({ http: 500 });
  }

  letOneThrough(): void {
    const [open] = this.#held;
    this.#held.delete(open);
    open?.();
  }

  async calm(): Promise<void> {
    for (const end of this.#ends.splice(0)) end();
    while (this.#held.size) this.letOneThrough();
    await this.quiet();
  }

  /** Waits until only requests that are held back are open, and the page is rendered. */
  async quiet(): Promise<void> {
    for (let calm = 0; calm < 2;) {
      await this.page.evaluate(() => new Promise((next) => requestAnimationFrame(next)));
      calm = this.#underWay.size <= this.#held.size ? calm + 1 : 0;
    }
  }

  #disturb(how: Disturbance): void {
    this.#ends.push(this.hr.disturb('', { ...how, method: 'GET', times: 1 }));
  }
}

async function open(client: Client, kind: Kind, faults: NetworkFaults): Promise<ShownForm> {
  const { page } = client;
  await client.signIn(kind.login, kind.route);
  await kind.open?.(page);
  const root = kind.root ? page.locator(kind.root) : page.getByRole('dialog').last();
  const save = kind.root && !kind.inSteps ? saveButton(page) : button(root, 'Confirmar');
  await expect(root.locator('mat-form-field').first()).toBeVisible();
  await faults.quiet();
  return new ShownForm(page, root, save, () => faults.quiet());
}

/** What people may type, by kind of field. The other kinds offer options. */
const SAMPLES: Partial<Record<ShownField['kind'], string[]>> = {
  text: ['Obra', 'Feira\nde outono', ''],
  number: ['12', '3', '1.234,50 €', '123456789'],
  date: ['5/3/24', '04032031', '2031-03-05', '6.3.31'],
  time: ['830', '12h30', '7,5', ''],
};

/** The keys of optional fields, which a series may hide or lock. */
function optionalKeys({ view }: Kind): string[] {
  const { path = '' } = appViewConfig.find(({ viewName }) => viewName === view) ?? {};
  const { insert } = JSON.parse(readFileSync(`dist/${BUILD}/${path}`, 'utf8')) as ViewConfig;
  return Object.entries(insert)
    .filter(
      ([, { editable, required, type }]) =>
        editable && !required && !['1', '8'].includes(`${type}`),
    )
    .map(([key]) => key);
}

async function send(form: ShownForm, hr: HrServer, kind: Kind): Promise<LoggedCall> {
  const { path } = kind;
  const before = hr.callsTo(path).length;
  await form.save.click({ timeout: 5000 });
  await kind.send?.(form.page);
  const question = form.page.getByRole('alertdialog');
  await expect
    .poll(async () => {
      if (await question.isVisible()) await question.getByRole('button').last().click();
      return hr.callsTo(path).length;
    })
    .toBeGreaterThan(before);
  return hr.callsTo(path).at(-1)!;
}

const filled = (fields: ShownField[]) =>
  fields.filter(({ value }) => value).map(({ name, value }) => ({ name, value }));

const partsOf = ({ params, files }: LoggedCall) => [
  ...params,
  ...files.map(({ field, name }) => [field, name]),
];

for (const [name, kind] of Object.entries(KINDS)) {
  for (let seed = 1; seed <= SEEDS; seed++) {
    test(`${name}, series ${seed}`, async ({ client, page, hr }) => {
      const random = numbersFrom(seed);
      const pick = <T>(all: readonly T[]) => all[Math.floor(random() * all.length)];
      const chance = (share: number) => random() < share;
      const faults = new NetworkFaults(page, hr);
      const log: string[] = [];
      const valueFor = async (form: ShownForm, field: ShownField) =>
        pick(SAMPLES[field.kind] ?? (await form.options(field))) ?? field.value;

      const keys = optionalKeys(kind);
      const parts = DEPENDENT_KEYS[kind.view] ?? [];
      // Skip this for a short form without dependent fields: too few would be left to change.
      if ((parts.length || keys.length > 3) && chance(0.5)) {
        const key = pick(parts.length && chance(0.6) ? parts : keys);
        const rule = pick([{ visible: false }, { editable: false }]);
        const rules = fieldOverridesOf(hr.acme);
        rules[kind.view] = { ...rules[kind.view], [key]: { ...rules[kind.view]?.[key], ...rule } };
        log.push(`${key} ${JSON.stringify(rule)}`);
      }

      hr.disturb(kind.path, { status: 0, text: 'Recusado.' });
      const form = await open(client, kind, faults);
      const focus: string[] = [];
      for (let step = 0; step < STEPS; step++) {
        // Count the steps each time, because a choice may remove one.
        const steps = await form.countSteps();
        if (steps > 1 && chance(0.3)) await form.openStep(Math.floor(random() * steps));
        const fields = (await form.fields()).filter(({ locked }) => !locked);
        const choices = fields.filter(({ kind }) => ['search', 'select', 'radio'].includes(kind));
        const known = fields.filter(({ name }) => focus.includes(name));
        const field = pick(known.length < FOCUS ? (chance(0.8) ? choices : fields) : known);
        if (!field) continue;
        focus.push(field.name);
        const value = await valueFor(form, field);
        if (chance(0.3)) faults.holdNextRead();
        else if (chance(0.2)) faults.loseNextRead();
        if (field.kind === 'search' && value && chance(0.2)) {
          log.push(`${field.name}: ${field.value} → half of ${value}`);
          await form.leaveHalf(field, value);
          continue;
        }
        log.push(`${field.name}: ${field.value} → ${value}`);
        await form.set(field, value);
        if (chance(0.3)) {
          log.push(`back to ${field.value}`);
          await form.set({ ...field, value }, field.value);
        }
        if (chance(0.3)) faults.letOneThrough();
        if (chance(0.2) && !kind.send && (await form.canSave())) {
          log.push('save');
          await form.save.click();
        }
      }
      await faults.calm();

      await form.inEachStep(() => complete(form, faults));
      const shown = await form.inEachStep(() => form.fields());
      const first = await send(form, hr, kind);

      await page.goto('about:blank');
      const fresh = await open(client, kind, faults);
      const fillIn = async () => {
        const changed: string[] = [];
        let fields = await fresh.fields();
        for (const { name, value } of shown) {
          const field = fields.find((it) => it.name === name);
          // Skip the values that the first form filled in by itself: this one must do so as well.
          const isGiven = !value || form.given.get(name) === value;
          if (!field || field.locked || field.value === value || !isGiven) continue;
          await fresh.set(field, value);
          fields = await fresh.fields();
          changed.push(name);
        }
        return changed;
      };
      for (let pass = 0; pass < 3 && (await fresh.inEachStep(fillIn)).length; pass++);
      const again = await fresh.inEachStep(() => fresh.fields());
      expect(filled(again), log.join('\n')).toEqual(filled(shown));
      const second = await send(fresh, hr, kind);
      expect(partsOf(first), log.join('\n')).toEqual(partsOf(second));
    });
  }
}

/**
 * Repeats failed reads and fills in missing values, until the form can be saved or its current step
 * has no errors.
 */
async function complete(form: ShownForm, faults: NetworkFaults): Promise<void> {
  const tried: string[] = [];
  for (let round = 0; round < 20; round++) {
    await faults.quiet();
    const again = form.page.getByRole('button', { name: /^(Tentar|Pedir) de novo/ });
    if (await again.count()) {
      await again.first().click();
      continue;
    }
    const fields = (await form.fields()).filter(({ locked }) => !locked);
    const isStep = (await form.countSteps()) > 1;
    if ((await form.canSave()) || (isStep && !fields.some(({ wrong }) => wrong))) return;
    // If nothing is wrong, the form shows its stored values again. It needs a change to be saved.
    const field =
      fields.findLast(({ wrong }) => wrong) ?? fields.findLast(({ kind }) => kind === 'text');
    if (!field) continue;
    const samples = /mail/i.test(field.name) ? ['obra@exemplo.pt'] : SAMPLES[field.kind];
    const values = (samples ?? (await form.options(field))).filter(Boolean);
    const value = values[round % values.length] ?? '';
    tried.push(`${field.name}: ${value}`);
    await form.set(field, value);
  }
  throw new Error(`It can't be saved after ${tried.join(', ')}`);
}
