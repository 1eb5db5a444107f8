import type { GridCell } from '../planner/people-grid';
import { getEventClass } from './consult-codes';
import type { EmployeeDayEvents } from './day-events';
import { EmployeeDay, type ConsultView } from './employee-day';

/**
 * A day's marker in the view of colleagues' events ("F"). If a record lasts several days, their
 * markers join into a band.
 */
export interface Marker {
  classes: string[];
  /** CSS classes of the theme: they give the colour and icon of the event that `label` names. */
  look: string;
  label: string;
  tooltip: string;
  pending: boolean;
  more: boolean;
  joinsBefore: boolean;
  joinsAfter: boolean;
}

/**
 * The strip of one kind of event on a day, in all views but "F". Without an event only `code` is
 * set.
 */
export interface Strip {
  code: string;
  classes: string;
  tooltip: string;
  /** For a screen reader. */
  words: string;
}

export interface ConsultCell extends GridCell {
  /** "YYYYMMDD" */
  day: string;
  marker?: Marker;
  strips: Strip[];
}

/** Public holidays are shown above the days, and have no strip. */
const codesWithStrip = (codes: readonly string[]) => codes.filter((code) => code !== 'FER');

/** One employee's row. */
export function consultCells(
  events: EmployeeDayEvents | undefined,
  days: readonly string[],
  view: ConsultView,
): ConsultCell[] {
  const cells = days.map((day) => cellOf(new EmployeeDay(events, day, view)));
  cells.forEach(({ marker }, column) => {
    const next = cells[column + 1]?.marker;
    if (marker && next && isOneBand(marker, next)) marker.joinsAfter = next.joinsBefore = true;
  });
  return cells;
}

function cellOf(day: EmployeeDay): ConsultCell {
  const cell = { day: day.day, nowork: day.isNoWork(), strips: [] };
  if (!day.countEventTypes()) return cell;
  if (day.view.type !== 'F') {
    const strips = codesWithStrip(day.view.codes).map((code) => stripOf(day, code));
    return { ...cell, strips, spoken: inWords(strips.map(({ words }) => words)) };
  }
  const marker = markerOf(day);
  if (!marker) return cell;
  const tip = marker.tooltip || marker.label;
  return { ...cell, marker, tip, spoken: inWords([tip, stateOf(day)]) };
}

function markerOf(day: EmployeeDay): Marker | undefined {
  const [code, classes] = [day.markerCode(), day.markerClasses()];
  if (!code) return undefined;
  // `classes` has no class for extra work and expenses, so these show in the neutral colour.
  const look = [getEventClass(code), 'pending', 'processing'].filter((one) =>
    classes.includes(one),
  );
  return {
    classes,
    look: look.join(' '),
    label: day.nameOf(code),
    tooltip: day.getEventTooltip(),
    pending: day.isPending(),
    more: day.hasMore(),
    joinsBefore: false,
    joinsAfter: false,
  };
}

function stripOf(day: EmployeeDay, code: string): Strip {
  if (!day.has(code)) return { code, classes: '', tooltip: '', words: '' };
  const tooltip = day.getStripTooltip(code);
  const words = inWords([tooltip, stateOf(day, code)]);
  return { code, classes: `contains ${day.stripClass(code)}`, tooltip, words };
}

function stateOf(day: EmployeeDay, code?: string): string {
  if (day.isProcessing(code)) return day.view.label('labelProcessing');
  return day.isPending(code) ? day.view.label('labelPending') : '';
}

const inWords = (texts: string[]) => texts.filter(Boolean).join(', ').replaceAll('\n', ', ');

/**
 * Whether two days show the same record: they have the same colour, name and period. The third line
 * of the tooltip, about further events, may differ from day to day.
 */
function isOneBand(one: Marker, next: Marker): boolean {
  const record = ({ look, tooltip }: Marker) => `${look} ${tooltip.split('\n', 2).join()}`;
  return !!one.tooltip && record(one) === record(next);
}
