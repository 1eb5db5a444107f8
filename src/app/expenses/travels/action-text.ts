// An action text is a procedure, "?", and percent-encoded name=value pairs joined by "&".

function splitOnce(text: string, separator: string): [string, string] {
  const [first, ...rest] = text.split(separator);
  return [first, rest.join(separator)];
}

/** Keeps the pairs' order, and repeated names. Throws if a "%" doesn't start a valid code. */
export function readAction(text: string): { path: string; params: Record<string, string>[] } {
  const [path, query] = splitOnce(text, '?');
  const params = query
    .split('&')
    .filter(Boolean)
    .map((pair) => splitOnce(pair, '=').map(decodeURIComponent))
    .map(([name, value]) => ({ [name]: value }));
  return { path, params };
}

export function withPairs(text: string, pairs: Record<string, string | number>): string {
  const added = Object.entries(pairs).map(([name, it]) => `${name}=${encodeURIComponent(it)}`);
  return text + (text.includes('?') ? '&' : '?') + added.join('&');
}
