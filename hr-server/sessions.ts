import { randomUUID } from 'node:crypto';
import type { Person } from './data/people';
import type { Session } from './organisation';
import type { Call } from './route';

export function openSession({ org, kind, session: former }: Call, person: Person): Session {
  // A client keeps its first token until it signs out, so a second sign-in takes that one over.
  const token = kind === 'node' && former ? former.token : randomUUID();
  const session = { token, kind, owner: person, user: person };
  org.sessions.set(token, session);
  return session;
}

export function sendSessionCookie({ org, request, reply }: Call, { token }: Session): void {
  const name = org.cookieName(request.socket.localPort);
  reply.setCookie(name, token, { path: '/', httpOnly: true, sameSite: 'lax' });
}
