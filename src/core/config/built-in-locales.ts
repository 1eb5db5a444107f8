/** The languages whose view files ship with the client. */
export const BuiltInLocales: readonly string[] = ['pt', 'en'];

/** "pt-PT" is "pt". Nothing for a language that does not ship. */
export function shippedLocale(code: unknown): string | undefined {
  const language = String(code).slice(0, 2).toLowerCase();
  return BuiltInLocales.find((shipped) => shipped === language);
}
