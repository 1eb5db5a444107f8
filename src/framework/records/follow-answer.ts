import type { AbstractControl } from '@angular/forms';
import type { Dayjs } from 'dayjs';
import { EMPTY, merge, startWith, type Observable } from 'rxjs';
import { newCodes } from '@framework/fields/control-binding';
import { ISO_MASK } from '@framework/values/date-formats';
import { heldDay, readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import { wholeHour } from '@framework/values/typed-time';
import {
  comeBack,
  isOfStoredRecord,
  setStoredRecord,
  startAnew,
} from '@framework/view-config/proposals';
import { goesOut, isLocked } from '@framework/view-config/switched-fields';

type Part = AbstractControl | null | undefined;

/**
 * What belongs to another answer starts anew with it: worked out, or else empty. A field that nobody
 * can correct gets its own value back together with the answer that the form was opened with.
 * `answer` reads it at each change of `above`: its field, or the form where it lies in several.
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

/** The same, but only where the organisation hides or locks the part: else it is left to the user. */
export const followAnswer: typeof startAnewWith = (above, answer, part, workOut) => {
  if (part && isLocked(part)) startAnewWith(above, answer, part, workOut);
};

/** Of an IBAN or NIB: neither blanks nor small letters make another account. */
export const accountOf = (value: unknown): string => asText(value).replace(/\s/g, '').toUpperCase();

/**
 * The end of a period moves with its start, at the same distance, where nobody can correct it. One
 * that the user could, but has not touched, moves only rather than lie before the start. A single day
 * that is not stored yet stays one, unless the second of its `hours` is the earlier one: a night ends
 * on the next day.
 */
export function followStart(start: Part, end: Part, hours: readonly Part[] = []): void {
  if (!start || !end) return;
  if (!start.value && !end.value) return followNewStart(start, end);
  const [first, last] = [start, end].map(({ value }) => heldDay(readDate(value)));
  const length = last.diff(first, 'day');
  if (!(length >= 0)) return;
  const mayStay = () => !isLocked(end) && (length > 0 || isOfStoredRecord(end));
  const stays = (day: Dayjs) => mayStay() && !last.isBefore(day, 'day');
  const endFor = (day: Dayjs) => {
    const until = stays(day) ? last : day.add(length, 'day');
    return until.isSame(day, 'day') && isOvernight(hours) ? until.add(1, 'day') : until;
  };
  // An hour is heard before the rules of its row hear of it, and the row because these may take it away.
  const heard = [...hours, start.parent].flatMap((part) => part?.valueChanges ?? []);
  workOutEnd(start, end, endFor, hours.length ? merge(...heard).pipe(startWith(null)) : EMPTY);
}

/** The same in a form that opens as an "edit", and yet plans anew: there too a single day stays one. */
export function followPlanStart(start: Part, end: Part): void {
  if (end) setStoredRecord(end, () => false);
  followStart(start, end);
}

/**
 * The days that a new record begins with are no period that somebody has picked, so the end stays. One
 * that nobody can correct becomes the start's day where it is missing, or would lie before it.
 */
export function followNewStart(start: Part, end: Part): void {
  if (!start || !end || !isLocked(end)) return;
  const last = readDate(end.value);
  workOutEnd(start, end, (day) => (last.isValid() && !last.isBefore(day, 'day') ? last : day));
}

/** For each new start, and whenever `more` tells, until the form has set another end. */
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
    end.setValue(written === dayOf(own) ? own : heldDay(last));
  });
}

/** Whether the second of two hours is the earlier one. */
export function isOvernight(hours: readonly Part[]): boolean {
  const [from, to] = hours.map((hour) => (hour && goesOut(hour) ? wholeHour(hour.value) : ''));
  return !!to && to < from;
}

const dayOf = (value: unknown): string => readDate(value).format(ISO_MASK);
