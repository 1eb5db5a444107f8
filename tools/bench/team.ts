import { addDays, today } from '../../hr-server/areas/time/days';
import { timeOf } from '../../hr-server/areas/time/time-records';
import { person } from '../../hr-server/data/people';
import type { Bench } from '../bench-frame/bench';

const WEEK = 'hux-ng-events-mobile [role=grid][aria-busy=false]';

export default async function (bench: Bench) {
  for (const size of [50, 1500]) {
    await bench.table(async (visit, line) => {
      const org = visit.hr.acme;
      // `beatriz` has four colleagues already.
      for (let id = 2000; id < 2000 + size - 4; id++) {
        const colleague = person(id, `p${id}`, `Pessoa Número ${id}`, { manager: '1003' });
        const start = addDays(today(), (id % 21) - 7);
        org.people.push(colleague);
        timeOf(org).holidays.add({ employee: colleague.code, start, end: addDays(start, 4) });
      }
      await visit.signIn();
      line(
        `open the holidays of ${size} colleagues, until the first week`,
        await visit.open('GestaoTempo/Ferias', `${WEEK} consult-cell`),
      );
      line(
        `on to their next week`,
        await visit.click(
          '[aria-label="Semana seguinte"]',
          `${WEEK}:not(:has(.today)) consult-cell`,
        ),
      );
    });
  }
}
