import { Pipe, type PipeTransform } from '@angular/core';
import { folded } from '@framework/values/texts';

/** Sorts the list in place, in ascending order. Equal items keep their order. */
export function eventsort<T>(list: T[], field: keyof T): T[] {
  return list.sort((a, b) => Number(a[field] > b[field]) - Number(a[field] < b[field]));
}

/**
 * The items that match the fields of `filter`: texts must contain the filter's, and numbers and
 * booleans must be equal. Ignores `class`, fields that an item lacks or has in another type, and
 * all fields after the first boolean.
 */
export function eventfilter<T extends object>(list: T[], filter?: object): T[] {
  if (!list || !filter) return list;
  const wanted = Object.entries(filter).filter(([key]) => key !== 'class');
  return list.filter((item) => matches(item as Record<string, unknown>, wanted));
}

function matches(item: Record<string, unknown>, wanted: [string, unknown][]): boolean {
  for (const [key, value] of wanted) {
    const own = item[key];
    if (typeof own !== typeof value) continue;
    if (typeof value === 'boolean') return own === value;
    if (typeof value === 'number' && own !== value) return false;
    if (typeof value === 'string' && !folded(own).includes(folded(value))) {
      return false;
    }
  }
  return true;
}

// Public API: organisations' own screens use these.

// The views here call the functions instead, once for each rebuild.
@Pipe({ name: 'eventsort', pure: false })
export class EventSortPipe implements PipeTransform {
  readonly transform = eventsort;
}

@Pipe({ name: 'eventfilter', pure: false })
export class EventFilterPipe implements PipeTransform {
  readonly transform = eventfilter;
}
