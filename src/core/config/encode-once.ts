/** Encodes text for a URL, unless it's already encoded, as text from the page's path may be. */
export function encodeOnce(text: string): string {
  try {
    return encodeURIComponent(decodeURIComponent(text));
  } catch {
    return encodeURIComponent(text);
  }
}
