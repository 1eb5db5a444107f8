const MOST = 100;

export const MORE_OPTIONS = {
  pt: 'Há mais. Escreva para procurar.',
  en: 'There are more. Type to search.',
};

/** What a panel draws of a long list: the first options, and above them the one that its box means. */
export function firstOptions<T>(options: readonly T[], meant?: T): readonly T[] {
  const first = options.slice(0, MOST);
  return meant === undefined || first.includes(meant) ? first : [meant, ...first];
}
