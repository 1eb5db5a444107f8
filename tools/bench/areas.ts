// For one or more screens of each menu area: how long they take to open, the first time and later,
// and by how much fifty visits make the heap grow.
import type { Bench } from '../bench-frame/bench';
import { inRoundTrips, waterfallOf, type Timing } from '../bench-frame/timing';
import { IDLE_PORTAL, type Visit } from '../bench-frame/visit';

/** How long the user stays on the first screen before they open the next one. */
const READING_MS = 5000;
const VISITS = 50;

interface Screen {
  route: string;
  /** A CSS selector that matches once the screen shows its data. */
  shown: string;
  login?: string;
}

const SCREENS: Record<string, Screen> = {
  pay: { route: 'Colaborador/Processamento', shown: `${IDLE_PORTAL} remuneracoes-card` },
  calendar: {
    route: 'GestaoTempo/Calendario',
    shown: 'kel-ng-calendar:not(:has(mat-progress-bar)) [role=gridcell] button',
  },
  schedules: {
    route: 'GestaoTempo/Horario',
    shown: 'hux-ng-schedules-mobile [role=grid][aria-busy=false] schedule-mark b',
    login: 'manuel',
  },
  attendance: {
    route: 'GestaoTempo/Assiduidade',
    shown: 'assiduidadeBarChart:not(.totals) canvas[width]',
  },
  expenses: { route: 'Despesas/Relatorio', shown: `${IDLE_PORTAL} despesa-card-mobile` },
  approvals: {
    route: 'FluxosTrabalho',
    shown: 'atividades-mobile counted-list',
    login: 'manuel',
  },
  news: { route: 'Comunicacao', shown: `${IDLE_PORTAL} app-noticias-card-mobile` },
  'two local grids': {
    route: 'Amostras/TabelaLocal',
    shown: `${IDLE_PORTAL} #local-grid tbody tr`,
  },
};

const open = (visit: Visit, { route, shown }: Screen) => visit.open(route, shown);

/** Leaves the screen for the settings, which belong to no area, and opens it again. */
async function reopen(visit: Visit, screen: Screen): Promise<Timing> {
  await visit.open('config', `${IDLE_PORTAL} app-config`);
  return open(visit, screen);
}

const codeFiles = ({ requests }: Timing) =>
  requests.filter(({ name }) => new URL(name).pathname.endsWith('.js')).length;

async function figuresOf(bench: Bench, name: string, screen: Screen) {
  const atOnce = await bench.middle(async (visit) => {
    await visit.signIn(screen.login);
    return { first: await open(visit, screen) };
  });
  const later = await bench.middle(async (visit) => {
    await visit.signIn(screen.login);
    await visit.page.waitForTimeout(READING_MS);
    return { first: await open(visit, screen), again: await reopen(visit, screen) };
  });
  if (bench.options.waterfall) {
    const entries = { 'at once': atOnce.first, later: later.first, again: later.again };
    for (const [when, timing] of Object.entries(entries))
      console.log(`${name}, ${when}\n${waterfallOf(timing)}`);
  }
  const heap = await bench.heapGrowth(VISITS, (visit) => reopen(visit, screen), screen.login);
  return {
    'at once': inRoundTrips(atOnce.first),
    'its files of code': codeFiles(atOnce.first),
    [`after ${READING_MS / 1000} s`]: inRoundTrips(later.first),
    files: codeFiles(later.first),
    'a later entry': inRoundTrips(later.again),
    [`kB left by ${VISITS} visits`]: heap,
  };
}

export default async function (bench: Bench) {
  const table: Record<string, object> = {};
  for (const [name, screen] of Object.entries(SCREENS)) {
    table[name] = await figuresOf(bench, name, screen);
  }
  console.log('Round trips from the menu entry to the screen with its data:');
  console.table(table);
}
