/** Where a file that ships with the client lies in `language`, given the path of its Portuguese twin. */
export function shippedFileAddress(path: string, language: string): string {
  const folder = `/${encodeURIComponent(language.toLowerCase())}/`;
  return new URL(path.replace('/pt/', folder), location.href).href;
}
