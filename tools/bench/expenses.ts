import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL } from '../bench-frame/visit';

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    await visit.signIn();
    const report = `${IDLE_PORTAL} despesa-card-mobile`;
    line('menu to the open report', await visit.open('Despesas/Relatorio', report));
    const add = 'div:has(> record-cards despesa-card-mobile) > button';
    line('"add" to a line form', await visit.click(add, 'despesa-mobile input[role=combobox]'));
  });
}
