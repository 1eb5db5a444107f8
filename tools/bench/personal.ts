import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL, type Visit } from '../bench-frame/visit';

const VISITS = 50;

/** Leaves the personal record, and times the way back to it. */
async function reopen(visit: Visit) {
  await visit.open('config', `${IDLE_PORTAL} app-config`);
  return visit.open('Colaborador/Pessoal', `${IDLE_PORTAL} identificacao-view-mobile`);
}

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    await visit.signIn();
    line('open a record screen', await reopen(visit));
  });
  await bench.visit(
    async (visit) => {
      await visit.signIn();
      const growth = await visit.heapGrowth(VISITS, () => reopen(visit));
      console.log(`Heap growth over ${VISITS} visits to a record screen: ${growth} kB`);
    },
    { distant: false },
  );
}
