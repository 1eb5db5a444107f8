import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL } from '../bench-frame/visit';

const SCREENS = [
  ['general data', 'Empresarial', 'gerais-view view-field'],
  ['functions', 'Profissional', 'app-funcoes-internas-card'],
  ['birthdays', 'Aniversarios', 'app-aniversario-card'],
];

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    await visit.signIn();
    for (const [name, route, shown] of SCREENS) {
      line(`open ${name}`, await visit.open(`Colaborador/${route}`, `${IDLE_PORTAL} ${shown}`));
    }
  });
}
