export const SESSION_ENDED = {
  pt: 'A sessão terminou. Entre de novo para continuar.',
  en: 'Your session has ended. Sign in again to continue.',
};

/** Shown when the server refuses a write because the session has ended. */
export const NOT_ACCEPTED = {
  pt: 'A sessão tinha terminado e a operação não ficou registada. Tente de novo.',
  en: "Your session had ended, so this wasn't saved. Try again.",
};

/** Whether this is the server's technical message for a lost session, which users shouldn't see. */
export function tellsLostSession(text: string): boolean {
  return text.toLowerCase().includes('missing authentication');
}
