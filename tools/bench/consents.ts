import { consentsOf } from '../../hr-server/areas/consents/questions';
import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL } from '../bench-frame/visit';

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    const store = consentsOf(visit.hr.acme);
    const [sample] = store.questions;
    const open = async (count: number) => {
      store.questions = Array.from({ length: count }, (_, id) => ({ ...sample, id: id + 1 }));
      await visit.open('config', `${IDLE_PORTAL} app-config`);
      return visit.open('Amostras/Consentimentos', `${IDLE_PORTAL} question-text`);
    };
    await visit.signIn();
    line('open the consents for the first time', await open(3));
    for (const count of [3, 100]) line(`open ${count} consent questions`, await open(count));
  });
}
