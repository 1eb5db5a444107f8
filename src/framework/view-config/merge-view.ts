import { isRecord } from '@core/is-record';
import type { FieldMap, FieldSpec, ViewConfig, ViewMode } from './view-config';

const MODES: ViewMode[] = ['view', 'edit', 'insert'];

/** Creates a view's three maps from a file or a reply. Leaves out whatever isn't an entry. */
export function toViewConfig(source: unknown): ViewConfig {
  const mapOf = (mode: ViewMode) => {
    const map = isRecord(source) && isRecord(source[mode]) ? source[mode] : {};
    return Object.fromEntries(Object.entries(map).filter(([, rule]) => isRecord(rule))) as FieldMap;
  };
  return { view: mapOf('view'), edit: mapOf('edit'), insert: mapOf('insert') };
}

/** Whether a file is a view: it has at least one of the three maps, or is empty. */
export function isView(source: Record<string, unknown>): boolean {
  return !Object.keys(source).length || MODES.some((mode) => isRecord(source[mode]));
}

export function allEntries(config: ViewConfig): FieldSpec[] {
  return MODES.flatMap((mode) => Object.values(config[mode]));
}

/**
 * Adds the general view's common entries to another view. They aren't copied, so an organisation's
 * change to one reaches every screen. A screen keeps its own entry if that has `common: false`.
 */
export function addCommonEntries(config: ViewConfig, general: ViewConfig): void {
  for (const mode of MODES) {
    for (const [key, rule] of Object.entries(general[mode])) {
      if (rule.common && config[mode][key]?.common !== false) config[mode][key] = rule;
    }
  }
}

/**
 * Applies an organisation's rules: they change the keys that `config.view` has, and add those that
 * only `overrides.view` has. If `overrides.view` is empty, none of them apply. A server sends null
 * for a setting that stays as it is.
 */
export function applyOverrides(config: ViewConfig, overrides: ViewConfig): void {
  for (const rule of allEntries(overrides)) {
    for (const [name, setting] of Object.entries(rule)) {
      if (setting === null) Reflect.deleteProperty(rule, name);
    }
  }
  for (const mode of MODES) {
    for (const [key, rule] of Object.entries(overrides[mode])) {
      const former = config[mode][key];
      if (rule.required && (former?.addsRequired || !former?.required)) rule.addsRequired = true;
    }
  }
  if (Object.keys(overrides.view).length === 0) return;
  for (const key of Object.keys(config.view)) {
    for (const mode of Object.hasOwn(config.edit, key) ? MODES : (['view'] as const)) {
      if (config[mode][key]) Object.assign(config[mode][key], overrides[mode][key]);
    }
  }
  for (const key of Object.keys(overrides.view).filter((key) => !(key in config.view))) {
    for (const mode of MODES) {
      if (overrides[mode][key]) config[mode][key] = overrides[mode][key];
    }
  }
}

/** The code of the right that the user needs for a field or menu entry. A number is ignored. */
export function guardOf({ atomo }: { atomo?: string | number | null }): string | undefined {
  return atomo && Number.isNaN(Number(atomo)) ? String(atomo) : undefined;
}

/**
 * Hides what the user has no right to see. Forms render every editable field, so an invisible one
 * must not stay editable.
 */
export function hideDenied(config: ViewConfig, profile: Record<string, unknown>): void {
  for (const rule of allEntries(config)) {
    const code = guardOf(rule);
    if (code && profile[code] !== 1) Object.assign(rule, { visible: false, editable: false });
  }
  for (const rule of [config.edit, config.insert].flatMap(Object.values<FieldSpec>)) {
    if (rule.visible === false) rule.editable = false;
  }
}
