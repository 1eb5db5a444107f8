type Part = string | number | File | null | undefined;

export type Parts = Record<string, Part | readonly Part[]>;

/** In place of a value: the part is not sent at all. */
export const LEFT_OUT: readonly Part[] = [];

/**
 * A form body with its parts in the order given. A list repeats its name, and what is unset goes
 * out as "". Groups follow one another, so rows go in turn: `multipart(head, ...rows.map(toParts))`.
 */
export function multipart(...groups: Parts[]): FormData {
  const data = new FormData();
  for (const [name, value] of groups.flatMap((group) => Object.entries(group))) {
    for (const part of [value].flat()) {
      if (part instanceof File) data.append(name, part, part.name);
      else data.append(name, String(part ?? ''));
    }
  }
  return data;
}
