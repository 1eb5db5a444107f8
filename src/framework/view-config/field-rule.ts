import type { FieldMap, FieldSpec, ViewConfig } from './view-config';

/**
 * For each loaded map: its view's name, and the missing keys that the console has already reported.
 */
const loadedMaps = new WeakMap<FieldMap, { viewName: string; told: Set<string> }>();

export function nameMaps(view: ViewConfig, viewName: string): void {
  for (const map of Object.values(view)) loadedMaps.set(map, { viewName, told: new Set() });
}

/**
 * The entry of `key` in the map of `mode`. A missing one is reported on the console, not thrown.
 */
export function fieldRule(
  maps: Partial<Record<string, FieldMap>> | undefined,
  mode: string,
  key: string,
  output: 'log' | 'error' = 'log',
): FieldSpec | undefined {
  const map = maps?.[mode];
  const rule = map?.[key];
  if (rule) return rule;
  const loaded = map && loadedMaps.get(map);
  if (!loaded?.told.has(key)) {
    const view = loaded ? ` View: ${loaded.viewName}` : '';
    console[output](`Asking for field ${key} in mode ${mode} but it does not exist!${view}`);
  }
  loaded?.told.add(key);
  return undefined;
}

/** The whole number that a setting begins with; 0 for an empty one. */
export function wholeNumber(setting: number | string | undefined): number {
  return parseInt(String(setting || 0), 10);
}

/**
 * Whether the rule has type 1: a title, button or section. Unlike an input, that can contain
 * sub-forms: see `isSubForm`.
 */
export function isNoInput(rule: FieldSpec): boolean {
  return wholeNumber(rule.type) === 1;
}
