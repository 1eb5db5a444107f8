import { person } from '../../hr-server/data/people';
import type { Bench } from '../bench-frame/bench';

const WEEK = 'hux-ng-schedules-mobile [role=grid][aria-busy=false]';

export default async function (bench: Bench) {
  for (const size of [50, 1500]) {
    await bench.table(async (visit, line) => {
      // `manuel` and his team are five already.
      for (let id = 2005; id < 2000 + size; id++) {
        visit.hr.acme.people.push(person(id, `p${id}`, `Pessoa ${id}`, { manager: '1003' }));
      }
      await visit.signIn('manuel');
      line(
        `open the schedules of ${size} people, until the first week`,
        await visit.open('GestaoTempo/Horario', `${WEEK} schedule-mark b`),
      );
      line(
        'on to their next week',
        await visit.click(
          '[aria-label="Semana seguinte"]',
          `${WEEK}:not(:has(.today)) schedule-mark b`,
        ),
      );
    });
  }
}
