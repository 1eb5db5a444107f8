import type { Additions } from '../../additions';
import { mayActFor } from '../../data/people';
import { perOrganisation } from '../../organisation';
import { Envelope, inLanguage, procedures, refusal, type Call } from '../../route';

/** What the sample area's example screen reads and saves. */
const cardsOf = perOrganisation((org) =>
  org.people.map(({ id, code, login, fullName }) => ({
    ID: String(id),
    CAD_NRE: code,
    NOME: fullName,
    CARGO: 'Consultor',
    EMAIL: `${login}@${org.code}.test`,
    EXTENSAO: String(200 + id),
    FAX: '210000000',
    ESCALAO: 'B2',
    NOTA: '',
  })),
);

function cardOf(call: Call) {
  const employee = call.param('pv_cad_nre');
  const card = cardsOf(call.org).find(({ CAD_NRE }) => CAD_NRE === employee);
  if (card && mayActFor(call, employee)) return card;
  throw refusal(inLanguage(call, 'Sem acesso a este colaborador.', 'No access to this employee.'));
}

const ACME_RULES = {
  Amostras_exemplo: {
    cargo: { label: { pt: 'Função', en: 'Role' } },
    fax: { visible: false, editable: false },
  },
};

export const additions: Additions = (org) =>
  org.code === 'acme' ? { fieldRules: ACME_RULES } : {};

function save(call: Call, ...keys: string[]) {
  const card = cardOf(call);
  for (const key of keys) Object.assign(card, { [key]: call.param(`pv_${key.toLowerCase()}`) });
  return new Envelope(1, [inLanguage(call, 'Cartão gravado.', 'Card saved.')], card.ID);
}

export const routes = procedures('amostras_json', {
  get_cartao_json: (call) => ({ CARTAO: cardOf(call) }),
  set_cartao_json: (call) => save(call, 'CARGO', 'EMAIL', 'EXTENSAO', 'FAX', 'ESCALAO'),
  set_cartao_nota_json: (call) => save(call, 'NOTA'),
});
