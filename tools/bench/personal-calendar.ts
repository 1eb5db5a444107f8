import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL, type Visit } from '../bench-frame/visit';

const VISITS = 50;
/** Matches once the month shows its events, and no longer a progress bar. */
const MONTH = 'kel-ng-calendar:not(:has(mat-progress-bar)) [role=gridcell] button';

async function reopen(visit: Visit) {
  await visit.open('config', `${IDLE_PORTAL} app-config`);
  return visit.open('GestaoTempo/Calendario', MONTH);
}

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    await visit.signIn();
    line('menu entry to the month with its events, the first time', await reopen(visit));
    line('menu entry to the month with its events, again', await reopen(visit));
    const shown = await visit.page.getByRole('grid').getAttribute('aria-label');
    const another = MONTH.replace('[role=gridcell]', `[role=grid]:not([aria-label="${shown}"])`);
    line('on to the next month', await visit.click('role=button[name="Mês Seguinte"]', another));
  });
  await bench.visit(
    async (visit) => {
      await visit.signIn();
      const growth = await visit.heapGrowth(VISITS, () => reopen(visit));
      console.log(`Heap growth over ${VISITS} visits to the calendar: ${growth} kB`);
    },
    { distant: false },
  );
}
