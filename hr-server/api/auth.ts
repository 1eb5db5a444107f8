import { photoUrl, type Person } from '../data/people';
import type { Session } from '../organisation';
import { Envelope, inLanguage, refusal, rest, SESSION_LOST, type Call } from '../route';
import { openSession, sendSessionCookie } from '../sessions';

const NOBODY = { userId: -1 };
const PASSWORD_RULE = /^(?=.*\d)(?=.*[a-z])(?=.*[A-Z]).{5,30}$/;

function personRecord({ org }: Call, person: Person) {
  return {
    userId: person.id,
    userCode: person.code,
    loginName: person.name,
    photoUrl: photoUrl(person),
    inst_sigla: org.code.toUpperCase(),
  };
}

/**
 * Also sends the fields that don't apply, such as `superId`. Without them, the client would keep
 * their values from the previous identity.
 */
function userRecord(call: Call, { token, kind, owner, user, actingAs }: Session) {
  return {
    ...personRecord(call, user),
    userSession: token.slice(0, 8),
    superId: actingAs === 'super' ? owner.id : 0,
    changePass: actingAs ? '0' : '1',
    lang: user.lang,
    assessorId: actingAs === 'assessor' ? owner.id : user.id,
    expirada: owner.passwordExpired ? '1' : '0',
    ...(kind === 'node' && { jwt: token }),
  };
}

function sessionOf({ session }: Call): Session {
  if (!session) throw SESSION_LOST;
  return session;
}

const refuse = (call: Call, pt: string, en: string) => refusal(inLanguage(call, pt, en));
const notAllowed = (call: Call) =>
  refuse(call, 'Não pode agir em nome deste utilizador.', 'You may not act for this user.');

function checkSession(call: Call) {
  // With an expired password, nobody counts as signed in until they have changed it.
  if (call.session && !call.session.owner.passwordExpired) return userRecord(call, call.session);
  const error = new Envelope(-1, SESSION_LOST.list);
  return { lost: SESSION_LOST, error, nobody: NOBODY }[call.org.withoutSession];
}

function login(call: Call) {
  const person = call.org.person(String(call.body['user']).toLowerCase());
  if (!person || person.password !== call.body['password']) {
    return call.kind === 'node' ? new Envelope(-1, ['Utilizador ou senha errados.']) : NOBODY;
  }
  const session = openSession(call, person);
  if (call.kind === 'oracle') sendSessionCookie(call, session);
  return userRecord(call, session);
}

function logout({ org, session, request, reply }: Call) {
  org.sessions.delete(session?.token ?? '');
  reply.clearCookie(org.cookieName(request.port), { path: '/' });
}

/** The people whom a super user may act as. Assistants choose from `assistedUsers`. */
function activeUsers(call: Call): Person[] {
  if (!sessionOf(call).owner.rights.includes('VORMI_SUPER_USER')) throw notAllowed(call);
  return call.org.people;
}

function assistedUsers(call: Call): Person[] {
  return call.org.people.filter(({ code }) => sessionOf(call).owner.assists.includes(code));
}

function search(call: Call, people: Person[]) {
  const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
  const words = plain(call.param('search')).split(/[\s-]+/);
  return people
    .filter(({ code, fullName }) => words.every((w) => plain(`${code} ${fullName}`).includes(w)))
    .slice(0, Number(call.param('nRecords')) || undefined)
    .map((person) => personRecord(call, person));
}

function actAs(call: Call, person: Person | undefined, role: Session['actingAs']) {
  if (!person) throw notAllowed(call);
  const session = sessionOf(call);
  session.user = person;
  session.actingAs = person === session.owner ? undefined : role;
  return userRecord(call, session);
}

const withId = (people: Person[], id: unknown) => people.find((one) => String(one.id) === id);

function changePassword(call: Call) {
  const { codigo, oldPass, newPass, checkPass } = call.body;
  const { user } = call;
  if (codigo !== user.code || oldPass !== user.password) {
    return refuse(call, 'A senha antiga não está certa.', 'The old password is not right.');
  }
  if (typeof newPass !== 'string' || newPass !== checkPass || !PASSWORD_RULE.test(newPass)) {
    return refuse(call, 'A senha nova não cumpre as regras.', 'The new password breaks the rules.');
  }
  user.password = newPass;
  user.passwordExpired = false;
  return inLanguage(call, 'Senha alterada.', 'Password changed.');
}

const family = 'auth/:client/:source';
const open = { open: true };

export const routes = [
  rest('GET', `${family}/login`, checkSession, open),
  rest('POST', `${family}/login`, login, open),
  rest('POST', `${family}/logout`, logout, open),
  rest('POST', `${family}/stateCookies`, (call) => sendSessionCookie(call, sessionOf(call))),
  rest('GET', `${family}/users`, (call) => search(call, activeUsers(call))),
  rest('GET', `${family}/assessoria/users`, (call) => search(call, assistedUsers(call))),
  rest('POST', `${family}/superUser`, (call) =>
    actAs(call, withId(activeUsers(call), call.body['superUserId']), 'super'),
  ),
  rest('PUT', `${family}/assessoria/user`, (call) => {
    const { exit, loginId } = call.body;
    const person = exit ? sessionOf(call).owner : withId(assistedUsers(call), loginId);
    return actAs(call, person, 'assessor');
  }),
  rest('PUT', `${family}/changePass`, changePassword),
];
