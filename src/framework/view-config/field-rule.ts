import type { FieldMap, FieldSpec } from './view-config';

/** The entry of `key` in the map of `mode`. A missing one is told on the console, never thrown. */
export function fieldRule(
  maps: Partial<Record<string, FieldMap>> | undefined,
  mode: string,
  key: string,
  output: 'log' | 'error' = 'log',
): FieldSpec | undefined {
  const rule = maps?.[mode]?.[key];
  if (!rule) console[output](`Asking for field ${key} in mode ${mode} but it does not exist!`);
  return rule ?? undefined;
}

/** The whole number that a setting begins with; 0 for an empty one. */
export function wholeNumber(setting: number | string | undefined): number {
  return parseInt(String(setting || 0), 10);
}

/** Type 1: a title, button or section. A list under such a key is a list of sub-forms. */
export function isNoInput(rule: FieldSpec): boolean {
  return wholeNumber(rule.type) === 1;
}
