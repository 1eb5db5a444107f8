import type { TimeEventTypeFilter } from '@framework/calendar/calendar';

/**
 * The kinds of calendar events, by code.
 * - `ref`: the `type` of these events. The view has the kind's name under the key "filter" + `ref`.
 * - `group`: the key of their records in the server's reply.
 */
export const EVENT_CODES = {
  ABS: { ref: 'ABS', group: 'Absents', class: 'absence' },
  HOL: { ref: 'HOL', group: 'Holidays', class: 'holiday' },
  IHT: { ref: 'IHT', group: 'ExtraWork', class: 'extra-work-iht' },
  BHR: { ref: 'BHRS', group: 'ExtraWork', class: 'extra-work-bhrs' },
  TRA: { ref: 'TRA', group: 'ExtraWork', class: 'extra-work-travel' },
  TSK: { ref: 'TSK', group: 'Tasks', class: 'task' },
  EXW: { ref: 'EXW', group: 'ExtraWork', class: 'extra-work' },
  SCH: { ref: 'SCH', group: 'Schedule', class: 'schedule' },
  REST: { ref: 'REST', group: 'RestUsed', class: 'dayoff-spent' },
  EXPTR: { ref: 'EXPTR', group: 'ExpTravels', class: 'extra-work-travel' },
  DISPO: { ref: 'DISPO', group: 'Dispon', class: 'disp-ts' },
  GFOSESS: { ref: 'GFOSESS', group: 'RezSessions', class: 'rez-sessoes' },
  EXPENSES: { ref: 'EXPENSES', group: 'ExpList', class: 'exp-list' },
} as const;

export type TimeEventCode = keyof typeof EVENT_CODES;
export type TimeEventGroup = (typeof EVENT_CODES)[TimeEventCode]['group'];

const CODES = Object.keys(EVENT_CODES) as TimeEventCode[];

/**
 * Splits the value of `HUX_FENWA_EVENTS`, such as "TSKHOLIHT", into its codes. Stops at the first
 * unknown code.
 */
export function cutEventCodes(text: string): TimeEventCode[] {
  const code = CODES.find((one) => text.startsWith(one));
  return code ? [code, ...cutEventCodes(text.slice(code.length))] : [];
}

/** Every working day has a schedule, so the filter for schedules starts unchecked. */
export function filterOf(
  code: TimeEventCode,
  labelOf: (key: string) => string,
): TimeEventTypeFilter {
  const { ref, class: css } = EVENT_CODES[code];
  const filter = { name: labelOf(`filter${ref}`), class: css, ref };
  return code === 'SCH' ? { ...filter, checked: false } : filter;
}
