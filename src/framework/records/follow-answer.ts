import type { AbstractControl } from '@angular/forms';
import type { Dayjs } from 'dayjs';
import { EMPTY, merge, startWith, type Observable } from 'rxjs';
import { newCodes } from '@framework/fields/control-binding';
import { ISO_MASK } from '@framework/values/date-formats';
import { atNoon, readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import { timeIfComplete } from '@framework/values/typed-time';
import {
  comeBack,
  isOfStoredRecord,
  setStoredRecord,
  startAnew,
} from '@framework/view-config/proposals';
import { goesOut, isLocked } from '@framework/view-config/switched-fields';

type Part = AbstractControl | null | undefined;

/**
 * Resets `part` whenever the value that it depends on changes: a new country clears the zone.
 * - `above`: the control to watch, or the whole form if `part` depends on several.
 * - `answer`: reads the value that `part` depends on.
 * - `workOut`: gives `part`'s new value, by default "".
 *
 * If the organisation hides or locks `part`, the user can't correct it. So it gets its original
 * value back when the other value does.
 */
export function startAnewWith(
  above: AbstractControl,
  answer: () => unknown,
  part: Part,
  workOut: () => unknown = () => '',
): void {
  if (!part) return;
  const [own, itsPart] = [answer(), part.value];
  newCodes(above, answer).subscribe((now) => {
    if (isLocked(part) && now === own) comeBack(part, itsPart);
    else startAnew(part, workOut());
  });
}

/**
 * Like `startAnewWith`, but only if the organisation hides or locks `part`. Otherwise the user
 * changes it.
 */
export const followAnswer: typeof startAnewWith = (above, answer, part, workOut) => {
  if (part && isLocked(part)) startAnewWith(above, answer, part, workOut);
};

/** Makes an IBAN or NIB comparable: spaces and case don't matter. */
export const accountOf = (value: unknown): string => asText(value).replace(/\s/g, '').toUpperCase();

/**
 * Moves a period's end when its start changes. An end that the organisation hides or locks always
 * moves, so that the period keeps its length. Any other end moves only if it would lie before the
 * start, and only until the user changes it.
 *
 * A new period of a single day stays a single day. But if the second of its `hours` is earlier than
 * the first, the work goes on past midnight, so it ends on the next day.
 */
export function followStart(start: Part, end: Part, hours: readonly Part[] = []): void {
  if (!start || !end) return;
  if (!start.value && !end.value) return followNewStart(start, end);
  const [first, last] = [start, end].map(({ value }) => atNoon(readDate(value)));
  const length = last.diff(first, 'day');
  if (!(length >= 0)) return;
  const mayStay = () => !isLocked(end) && (length > 0 || isOfStoredRecord(end));
  const stays = (day: Dayjs) => mayStay() && !last.isBefore(day, 'day');
  const endFor = (day: Dayjs) => {
    const until = stays(day) ? last : day.add(length, 'day');
    return until.isSame(day, 'day') && isOvernight(hours) ? until.add(1, 'day') : until;
  };
  // Listen to each hour, so that the end is already correct when the row's rules read it. Listen to
  // the row too, since its rules may then switch an hour off.
  const heard = [...hours, start.parent].flatMap((part) => part?.valueChanges ?? []);
  workOutEnd(start, end, endFor, hours.length ? merge(...heard).pipe(startWith(null)) : EMPTY);
}

/**
 * Like `followStart`, for a form that is in edit mode but plans a new period: a single day stays a
 * single day.
 */
export function followPlanStart(start: Part, end: Part): void {
  if (end) setStoredRecord(end, () => false);
  followStart(start, end);
}

/**
 * Like `followStart`, for a new record whose start and end are empty or defaults, not a period that
 * the user has chosen. The end stays as it is, unless the organisation hides or locks it. Then it
 * becomes the start's day if it's missing or would lie before the start.
 */
export function followNewStart(start: Part, end: Part): void {
  if (!start || !end || !isLocked(end)) return;
  const last = readDate(end.value);
  workOutEnd(start, end, (day) => (last.isValid() && !last.isBefore(day, 'day') ? last : day));
}

/**
 * Sets the end at each new start, and whenever `more` emits, until something else has changed the
 * end.
 */
function workOutEnd(
  start: AbstractControl,
  end: AbstractControl,
  endFor: (day: Dayjs) => Dayjs,
  more: Observable<unknown> = EMPTY,
) {
  const own: unknown = end.value;
  let written = dayOf(own);
  merge(newCodes(start, dayOf), more).subscribe(() => {
    const day = readDate(start.value);
    if (!day.isValid() || end.dirty || dayOf(end.value) !== written) return;
    const last = endFor(day);
    if (dayOf(last) === written) return;
    written = dayOf(last);
    end.setValue(written === dayOf(own) ? own : atNoon(last));
  });
}

export function isOvernight(hours: readonly Part[]): boolean {
  const [from, to] = hours.map((hour) => (hour && goesOut(hour) ? timeIfComplete(hour.value) : ''));
  return !!to && to < from;
}

const dayOf = (value: unknown): string => readDate(value).format(ISO_MASK);
