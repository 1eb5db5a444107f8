import type { Additions } from '../../additions';
import { storedDate } from '../../params';
import { Envelope, inLanguage, refuse, rest, type Call, type Handler } from '../../route';
import { dayFromToday } from '../../seeds';
import { sheetModels, type SheetModel } from '../../workbook';
import { consentsOf, isPutTo, USER_TYPES, wordsOf, type Answer, type Question } from './questions';

const RIGHT = 'FW_UI_RGPD_ACCESS';

export const additions: Additions = () => ({
  rights: { [RIGHT]: ({ login }) => login === 'alice' },
});

function requireRight(call: Call): void {
  if (call.user.rights.includes(RIGHT)) return;
  throw refuse(call, 'Não pode gerir os consentimentos.', 'You may not manage the consents.');
}

function requireOwn(call: Call, userId: unknown): void {
  if (String(userId) === String(call.user.id)) return;
  throw refuse(call, 'Cada pessoa responde só por si.', 'Everyone answers only for themselves.');
}

function questionIn(call: Call, questions: Question[], id: unknown): Question {
  const question = questions.find((one) => String(one.id) === String(id));
  if (question) return question;
  throw refuse(call, 'Esta pergunta já não existe.', 'This question no longer exists.');
}

function byTitle<T extends Question>(questions: T[], countKey: string) {
  return [...new Set(questions.map(({ title }) => title))].map((title, index) => {
    const detalhe = questions.filter((question) => question.title === title);
    return { id: index + 1, title, [countKey]: detalhe.length, detalhe };
  });
}

const putToCaller = ({ org, user }: Call) =>
  consentsOf(org).questions.filter((question) => isPutTo(org, user, question));

function callersQuestions(call: Call) {
  requireOwn(call, call.param('idUser'));
  const given = consentsOf(call.org).answers.filter((one) => one.given && one.person === call.user);
  return putToCaller(call).map((question) => ({
    ...question,
    consent_given_date: given.find((answer) => answer.question === question)?.day ?? '',
  }));
}

function readQuestion(call: Call): Omit<Question, 'id'> {
  const field = (name: string) => String(call.body[name] ?? '');
  const day = (name: string) =>
    field(name) && storedDate(call, field(name).replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3'));
  const [title, text, user_type] = [field('title').trim(), field('text'), field('userType')];
  const [dt_ini, dt_end] = [day('dtIni'), day('dtEnd')];
  if (!title || !text || !dt_ini) {
    throw refuse(call, 'Falta o título, o texto ou o início.', 'Title, text or start is missing.');
  }
  if (dt_end && dt_end < dt_ini) {
    throw refuse(call, 'O fim é anterior ao início.', 'The end is before the start.');
  }
  if (user_type && !Object.hasOwn(USER_TYPES, user_type)) {
    throw refuse(call, 'Tipo de utilizador desconhecido.', 'Unknown user type.');
  }
  return { title, text, dt_ini, dt_end, user_type };
}

const route = (method: string, path: string, handler: Handler) =>
  rest(method, `rgpd/:client/:source/:lang/${path}`, handler);

const adminRoute = (method: string, path: string, handler: Handler) =>
  route(method, path, (call) => {
    requireRight(call);
    return handler(call);
  });

export const routes = [
  adminRoute('GET', 'questions', ({ org }) => byTitle(consentsOf(org).questions, 'num_perguntas')),

  adminRoute('POST', 'questions', (call) => {
    const store = consentsOf(call.org);
    const values = readQuestion(call);
    if (call.body['id']) {
      const question = questionIn(call, store.questions, call.body['id']);
      return new Envelope(1, [], Object.assign(question, values).id);
    }
    store.questions.push({ id: ++store.lastId, ...values });
    return new Envelope(1, [], store.lastId);
  }),

  adminRoute('DELETE', 'questions/question/:id', (call) => {
    const store = consentsOf(call.org);
    const gone = questionIn(call, store.questions, call.param('id'));
    store.questions = store.questions.filter((question) => question !== gone);
    store.answers = store.answers.filter(({ question }) => question !== gone);
  }),

  adminRoute('GET', 'userTypes', (call) => {
    const [wanted, search] = [call.param('id'), call.param('search').toLowerCase()];
    return Object.entries(USER_TYPES)
      .map(([id, names]) => ({ id, value: inLanguage(call, ...names) }))
      .filter(({ id, value }) =>
        wanted ? id === wanted : `${id} - ${value}`.toLowerCase().includes(search),
      )
      .slice(0, Number(call.param('maxResp')) || undefined);
  }),

  route('PUT', 'consents/setConsentSession', (call) => requireOwn(call, call.body['idUser'])),

  route('GET', 'consents/list', (call) => byTitle(callersQuestions(call), 'n_perguntas')),

  route('GET', 'consents/validateConsent', (call) =>
    callersQuestions(call).filter((question) => !question.consent_given_date),
  ),

  route('PUT', 'consents', (call) => {
    const { org, user: person, body } = call;
    requireOwn(call, body['userId']);
    const question = questionIn(call, putToCaller(call), body['id']);
    const store = consentsOf(org);
    store.answers = [
      ...store.answers.filter((one) => one.question !== question || one.person !== person),
      { question, person, given: body['valid'] === '1', day: dayFromToday(0) },
    ];
  }),
];

type Order = (one: Answer, other: Answer) => number;

const byUser: Order = (one, other) => one.person.fullName.localeCompare(other.person.fullName);
const byQuestion: Order = (one, other) => one.question.id - other.question.id;

function exportOrderedBy(first: Order, then: Order): SheetModel {
  return (call, { searchParams }) => {
    requireRight(call);
    const [id, start, end] = ['questId', 'dataInicio', 'dataFim'].map((key) =>
      searchParams.get(key),
    );
    const say = (pt: string, en: string) => inLanguage(call, pt, en);
    const rows = consentsOf(call.org)
      .answers.filter(({ question }) => !id || String(question.id) === id)
      .filter(({ day }) => (start || day) <= day && day <= (end || day))
      .sort((one, other) => first(one, other) || then(one, other))
      .map(({ person, question, given, day }) => [
        person.code,
        person.fullName,
        question.title,
        wordsOf(question),
        given ? say('Dado', 'Given') : say('Retirado', 'Withdrawn'),
        day,
      ]);
    const titles = say(
      'Número,Nome,Título,Pergunta,Consentimento,Data',
      'Number,Name,Title,Question,Consent,Date',
    );
    return { titles: titles.split(','), rows };
  };
}

sheetModels.set('rgpd-export-by-user', exportOrderedBy(byUser, byQuestion));
sheetModels.set('rgpd-export-by-question', exportOrderedBy(byQuestion, byUser));
