/** What the user reads of a lost session. */
export const SESSION_ENDED = {
  pt: 'A sessão terminou. Entre de novo para continuar.',
  en: 'The session has ended. Sign in again to go on.',
};

/** What the user reads of a write that met a lost session. */
export const NOT_ACCEPTED = {
  pt: 'O seu pedido não foi aceite, porque a sessão tinha terminado. Tente de novo.',
  en: 'Your request was not accepted, since the session had ended. Try again.',
};

/** The server's own words for it, which are not for users. */
export function tellsLostSession(text: string): boolean {
  return text.toLowerCase().includes('missing authentication');
}
