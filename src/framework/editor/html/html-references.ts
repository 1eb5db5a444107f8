const REFERENCES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

const CHARACTERS = Object.fromEntries(Object.entries(REFERENCES).map(([a, b]) => [b, a]));

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => REFERENCES[character]);
}

/** In one pass: a second one would make a tag of "&amp;lt;". The result is yet to be cleaned. */
export function unescapeHtml(text: string): string {
  return text.replace(/&(amp|lt|gt|quot|#39);/g, (reference) => CHARACTERS[reference]);
}
