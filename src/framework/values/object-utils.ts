import { ISO_MASK } from './date-formats';
import { readDate } from './read-date';
import { isDate, isEmptyRecord } from './value-kinds';

export class ObjectUtils {
  /**
   * Whether a form's value `b` equals the loaded value `a`. Keys that only `a` has don't count:
   * they belong to controls that were disabled since.
   */
  static deepEquals(a: unknown, b: unknown): boolean {
    if (a === b) return true;
    if (isDate(a) || isDate(b)) return calendarDay(a) === calendarDay(b);
    if (!isObject(a) || !isObject(b) || a.constructor !== b.constructor) return false;
    if (a instanceof Blob) return false;
    if (Array.isArray(a) && a.length !== b['length']) return false;
    return Object.keys(b).every((key) => Object.hasOwn(a, key) && sameField(a[key], b[key]));
  }
}

function sameField(x: unknown, y: unknown): boolean {
  if (!x && !y) return x === y || x == null || y == null;
  // Empty values vary: file inputs turn "" into [], and an unset choice is {}.
  if (isBlank(x) || isBlank(y)) return isBlank(x) && isBlank(y);
  return ObjectUtils.deepEquals(x, y);
}

function isBlank(value: unknown): boolean {
  const isEmptyList = Array.isArray(value) && value.length === 0;
  return value == null || value === '' || isEmptyList || isEmptyRecord(value);
}

function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}

function calendarDay(value: unknown): string {
  return value ? readDate(value).format(ISO_MASK) : '';
}
