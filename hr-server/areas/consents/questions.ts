import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import type { Text } from '../../route';
import { dayFromToday } from '../../seeds';

export interface Question {
  id: number;
  title: string;
  /** HTML, escaped. */
  text: string;
  dt_ini: string;
  dt_end: string;
  /** A key of `USER_TYPES`, or "" if the question is for everybody. */
  user_type: string;
}

/** A person's last answer to a question. */
export interface Answer {
  question: Question;
  person: Person;
  given: boolean;
  day: string;
}

export const USER_TYPES: Record<string, Text> = {
  COL: ['Colaborador', 'Employee'],
  CHF: ['Chefia', 'Manager'],
};

const REFERENCES = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export const escaped = (html: string) =>
  Object.entries(REFERENCES).reduce((text, [from, to]) => text.replaceAll(from, to), html);

const unescaped = (text: string) =>
  Object.entries(REFERENCES).reduceRight((html, [to, from]) => html.replaceAll(from, to), text);

/** The question's text without HTML, for a spreadsheet cell. */
export function wordsOf({ text }: Question): string {
  const words = unescaped(text)
    .replace(/<(script|style)\b.*?<\/\1>/gs, '')
    .replace(/<\/?(p|div|li|br|hr|td|th)\b[^>]*>/g, ' ')
    .replace(/<[^>]*>/g, '');
  return unescaped(words.replaceAll('&nbsp;', ' ')).replace(/\s+/g, ' ').trim();
}

const SAMPLES: [title: string, html: string, more?: Partial<Question>][] = [
  [
    'Fotografias',
    '<p>Autorizo o uso da minha <b>fotografia</b>:</p><ul><li>no diretório interno;</li><li>no cartão de acesso.</li></ul>',
  ],
  [
    'Fotografias',
    '<p>Autorizo a publicação de fotografias do último encontro anual.</p>',
    { dt_end: dayFromToday(-30) },
  ],
  [
    'Fotografias',
    '<p>Autorizo que a minha fotografia conste do organograma público das chefias.</p>',
    { user_type: 'CHF' },
  ],
  [
    'Dados de saúde',
    '<p>Autorizo a medicina do trabalho a tratar os meus dados de saúde, nos termos da <a href="https://example.org/privacidade" target="_blank">política de privacidade</a>.</p><p style="text-align: center;"><i>Posso retirar este consentimento a qualquer momento.</i></p>',
  ],
  [
    'Comunicação',
    `<p>Aceito receber por e-mail o boletim "Pessoas &amp; Equipas" e a 'Agenda' (&gt; 1 e &lt; 4 mensagens por mês).</p>`,
    { user_type: 'COL', dt_end: dayFromToday(365) },
  ],
  [
    'Comunicação',
    // A hostile text: the client must not run its scripts, nor let it cover the controls.
    `<p>Aceito receber inquéritos de satisfação por e-mail.</p><script>window.hostile = 'script'</script><style>body { display: none }</style><iframe src="javascript:parent.hostile = 'frame'"></iframe><p><a href="javascript:window.hostile = 'link'">A resposta é anónima.</a></p><div style="position: fixed; inset: 0; z-index: 9999"></div>`,
  ],
];

export const consentsOf = perOrganisation((org) => {
  const questions = (org.code === 'acme' ? SAMPLES : []).map(
    ([title, html, more], index): Question => ({
      id: index + 1,
      title,
      text: escaped(html),
      dt_ini: dayFromToday(-400),
      dt_end: '',
      user_type: '',
      ...more,
    }),
  );
  const consents = (login: string, daysAgo: number, ids?: number[]): Answer[] => {
    const person = org.person(login) as Person;
    return questions
      .filter((question) => ids?.includes(question.id) ?? isPutTo(org, person, question))
      .map((question) => ({ question, person, given: true, day: dayFromToday(-daysAgo) }));
  };
  const answers = [...consents('beatriz', 60, [1, 2]), ...consents('manuel', 10)];
  return { questions, answers, lastId: questions.length };
});

/** Whether the question is valid today and meant for this person's type. */
export function isPutTo(org: Organisation, person: Person, question: Question): boolean {
  const today = dayFromToday(0);
  const type = org.people.some(({ manager }) => manager === person.code) ? 'CHF' : 'COL';
  const { dt_ini, dt_end, user_type } = question;
  return dt_ini <= today && today <= (dt_end || today) && (user_type || type) === type;
}
