import { approvalsOf } from '../../hr-server/approvals';
import { MODELS } from '../../hr-server/areas/record/approval-models';
import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL } from '../bench-frame/visit';

const MANY = 1000;

const model = (name: string) => `atividades-mobile button:has-text("${name}")`;

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    const employee = visit.hr.acme.person('rui')!;
    for (let count = 0; count < MANY; count++) {
      approvalsOf(visit.hr.acme).propose({ model: MODELS.memberRemoval, employee, change: {} });
    }
    const openModels = () => visit.open('FluxosTrabalho', 'atividades-mobile counted-list');

    await visit.signIn('manuel');
    line('open the approvals', await openModels());
    await visit.click(model(MODELS.identification.name[0]), 'activityCard');
    line('open a request', await visit.click('role=button[name=/^Consultar/]', 'change-card'));

    await openModels();
    const many = model(MODELS.memberRemoval.name[0]);
    line(`first cards of ${MANY} requests`, await visit.click(many, 'activityCard'));
    line('mark them all', await visit.click('button.all', 'activityCard :checked'));
    line(
      'open the news',
      await visit.open('Comunicacao', `${IDLE_PORTAL} app-noticias-card-mobile`),
    );
  });
}
