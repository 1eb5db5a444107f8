import type { Additions } from '../../additions';
import { mayActFor } from '../../data/people';
import { perOrganisation } from '../../organisation';
import { Envelope, inLanguage, procedure, refusal, type Call } from '../../route';

/** What the sample area's example screen reads and saves. */
const cardsOf = perOrganisation((org) =>
  org.people.map(({ id, code, login, fullName }) => ({
    id: String(id),
    cadNre: code,
    nome: fullName,
    cargo: 'Consultor',
    email: `${login}@${org.code}.test`,
    extensao: String(200 + id),
    fax: '210000000',
    escalao: 'B2',
    nota: '',
  })),
);

function cardOf(call: Call, employee: string) {
  const card = cardsOf(call.org).find(({ cadNre }) => cadNre === employee);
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

export const routes = [
  procedure('amostras_json.get_cartao_json', (call) => cardOf(call, call.param('pv_cad_nre'))),
  procedure('amostras_json.set_cartao_json', (call) => {
    const card = cardOf(call, String(call.body['cadNre']));
    Object.assign(card, call.body, { id: card.id, nome: card.nome });
    return new Envelope(1, [inLanguage(call, 'Cartão gravado.', 'Card saved.')], card.id);
  }),
];
