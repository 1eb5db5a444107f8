export const SESSION_ENDED = {
  pt: 'A sessão terminou. Entre de novo para continuar.',
  en: 'The session has ended. Sign in again to go on.',
};

/** Shown when the server refuses a write because the session has ended. */
export const NOT_ACCEPTED = {
  pt: 'O seu pedido não foi aceite, porque a sessão tinha terminado. Tente de novo.',
  en: 'Your request was not accepted, since the session had ended. Try again.',
};

/** Whether this is the server's technical message for a lost session, which users shouldn't see. */
export function tellsLostSession(text: string): boolean {
  return text.toLowerCase().includes('missing authentication');
}
