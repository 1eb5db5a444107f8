type Part = string | number | File | null | undefined;

export type Parts = Record<string, Part | readonly Part[]>;

/** Use this as a value to leave out the whole part. */
export const LEFT_OUT: readonly Part[] = [];

/**
 * Builds a form body with its parts in the given order. A list becomes several parts with the same
 * name, and an unset value is sent as "". To send rows one after the other:
 * `multipart(head, ...rows.map(toParts))`.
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
