/** The languages whose view files ship with the client. */
export const BuiltInLocales: readonly string[] = ['pt', 'en'];

/** Turns "pt-PT" into "pt". Returns `undefined` for a language that doesn't ship. */
export function shippedLocale(code: unknown): string | undefined {
  const language = String(code).slice(0, 2).toLowerCase();
  return BuiltInLocales.find((shipped) => shipped === language);
}
