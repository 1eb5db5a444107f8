/** The address of a shipped file in `language`, given the path of its Portuguese version. */
export function shippedFileAddress(path: string, language: string): string {
  const folder = `/${encodeURIComponent(language.toLowerCase())}/`;
  return new URL(path.replace('/pt/', folder), location.href).href;
}
