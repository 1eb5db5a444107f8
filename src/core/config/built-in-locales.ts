/** The languages whose view files ship with the client. */
export const BuiltInLocales: readonly string[] = ['pt', 'en'];
