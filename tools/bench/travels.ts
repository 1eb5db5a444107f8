import { sampleTravel } from '../../hr-server/areas/expenses/sample-travels';
import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL } from '../bench-frame/visit';

const TRAVELS = 40;

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    const { acme } = visit.hr;
    for (let day = 1; day <= TRAVELS; day++) {
      sampleTravel(acme, acme.person('sofia')!, ['12', 'Reunião', day]);
    }
    await visit.signIn('sofia');
    line(
      `open the travels screen with ${TRAVELS} travels`,
      await visit.open('Despesas/Viagens', `${IDLE_PORTAL} travel-card`),
    );
    line(
      'from "add" to the travel form, while their parts are read',
      await visit.click('#float-action-button', '#reasonViagenForm'),
    );
  });
}
