const MOST = 100;

export const MORE_OPTIONS = {
  pt: 'Há mais. Escreva para procurar.',
  en: 'There are more. Type to search.',
};

/** The first 100 options of a long list, preceded by `meant`, the one that the typed text names. */
export function firstOptions<T>(options: readonly T[], meant?: T): readonly T[] {
  const first = options.slice(0, MOST);
  return meant === undefined || first.includes(meant) ? first : [meant, ...first];
}
