import { documentsOf } from '../../hr-server/areas/record/documents-data';
import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL, type Visit } from '../bench-frame/visit';

async function openHouseholdDocuments(visit: Visit, count: number) {
  const { acme } = visit.hr;
  const { identity } = documentsOf(acme, acme.person('beatriz')!);
  const sample = identity.filter((row) => row['CD_AGREGADO']);
  for (let added = sample.length; added < count; added++) {
    identity.push({ ...sample[0], ID: `x${added}`, NR_DOC_ID: String(added) });
  }
  await visit.open('Colaborador/Documentos', `${IDLE_PORTAL} docs-pessoal-card-mobile`);
  return visit.click(
    'role=tab[name="Agregado"]',
    `docs-agregados-card-mobile:nth-of-type(${count})`,
  );
}

export default async function (bench: Bench) {
  await bench.table(async (visit, line) => {
    const openPayroll = () =>
      visit.open('Colaborador/Processamento', `${IDLE_PORTAL} remuneracoes-card`);
    await visit.signIn();
    line('open household documents (3)', await openHouseholdDocuments(visit, 3));
    await openPayroll();
    line(
      'open payslips',
      await visit.click('role=tab[name="Recibos e Declarações"]', 'payslip-rows li'),
    );
    line('open household documents (30)', await openHouseholdDocuments(visit, 30));
  });
}
