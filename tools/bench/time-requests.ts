import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL } from '../bench-frame/visit';

/** The absence form makes the most requests. It is ready once it shows the type of absence. */
const ABSENCE_FORM = 'absence-type-select .mat-mdc-select-value-text';

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    await visit.signIn();
    await visit.open('GestaoTempo/Calendario', '#float-action-menu');
    await visit.click('#float-action-menu', '#float-action-menu-item-1');
    line(
      'menu entry to the absence form',
      await visit.click('role=menuitem[name="Ausência"]', ABSENCE_FORM),
    );
  });
  await bench.table(async (visit, line) => {
    await visit.signIn();
    await visit.open('Amostras/Pedidos', `${IDLE_PORTAL} app-sample-requests section`);
    line(
      'the absence form for three periods',
      await visit.click('role=button[name="Ausência"]', ABSENCE_FORM),
    );
  });
}
