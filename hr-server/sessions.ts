import { randomUUID } from 'node:crypto';
import type { Person } from './data/people';
import type { Organisation, Session } from './organisation';
import type { Call } from './route';

export function openSession({ org, kind, session: former }: Call, person: Person): Session {
  // With Node, a client keeps its first token until it signs out. A second sign-in must reuse it.
  const token = kind === 'node' && former ? former.token : randomUUID();
  const session = { token, kind, owner: person, user: person };
  org.sessions.set(token, session);
  return session;
}

export function sendSessionCookie({ org, request, reply }: Call, { token }: Session): void {
  const name = org.cookieName(request.port);
  reply.setCookie(name, token, { path: '/', httpOnly: true, sameSite: 'lax' });
}

/** Takes over the sessions of another server, for the same people on this one. */
export function keepSessions(org: Organisation, sessions: Organisation['sessions']): void {
  for (const session of sessions.values()) {
    const [owner, user] = [session.owner, session.user].map(({ code }) => org.person(code));
    if (owner && user) org.sessions.set(session.token, { ...session, owner, user });
  }
}
