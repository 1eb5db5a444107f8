const MOST = 100;

export const MORE_OPTIONS = {
  pt: 'Há mais. Escreva para procurar.',
  en: 'There are more. Type to search.',
};

/**
 * The first 100 options of a long list. `meant` is the option that the text in the box names. If it
 * isn't among them, it's added at the top.
 */
export function firstOptions<T>(options: readonly T[], meant?: T): readonly T[] {
  const first = options.slice(0, MOST);
  return meant === undefined || first.includes(meant) ? first : [meant, ...first];
}
