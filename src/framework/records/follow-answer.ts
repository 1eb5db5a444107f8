import type { AbstractControl } from '@angular/forms';
import { newCodes } from '@framework/fields/control-binding';
import { ISO_MASK } from '@framework/values/date-formats';
import { heldDay, readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import { comeBack, startAnew } from '@framework/view-config/proposals';
import { isLocked } from '@framework/view-config/switched-fields';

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
 * that the user could, but has not touched, moves only rather than lie before the start.
 */
export function followStart(start: Part, end: Part): void {
  if (!start || !end) return;
  const own: unknown = end.value;
  let written = dayOf(own);
  const [first, last] = [readDate(start.value), readDate(own)];
  // A new one may have no days yet. It then lasts one.
  const isNew = isLocked(end) && !start.value && !own;
  const length = isNew ? 0 : last.startOf('day').diff(first.startOf('day'), 'day');
  if (!(length >= 0)) return;
  newCodes(start, dayOf).subscribe((code) => {
    const day = readDate(start.value);
    // The form may have set another end meanwhile.
    if (!day.isValid() || end.dirty || dayOf(end.value) !== written) return;
    const stays = code === dayOf(first) || !(isLocked(end) || last.isBefore(day, 'day'));
    end.setValue(stays ? own : heldDay(day.add(length, 'day')));
    written = dayOf(end.value);
  });
}

const dayOf = (value: unknown): string => readDate(value).format(ISO_MASK);
