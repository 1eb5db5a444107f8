import { HostAttributeToken, inject } from '@angular/core';
import { isRecord } from '@core/is-record';
import { asText } from '@framework/values/texts';

/** A text from a screen: false if its view configuration has none. */
export type Label = string | false | null | undefined;

// Declared as methods, whose parameters TypeScript checks less strictly. So callers can pass
// functions that take their own item type.
interface ItemFunctions<T> {
  text(item: T): unknown;
  match(item: T, value: T): boolean;
}
export type ItemText<T = unknown> = ItemFunctions<T>['text'];
export type ItemMatch<T = unknown> = ItemFunctions<T>['match'];

/** Transforms an input. Unlike with `booleanAttribute`, "" is false: screens return it for "no". */
export const asFlag = (value: unknown): boolean => !!value;

/**
 * Like `asFlag`, but the attribute without a value, as in `<kel-text-box required />`, counts as
 * true. Call it in an injection context.
 */
export function asSwitch(attribute: string): (value: unknown) => boolean {
  const bare = inject(new HostAttributeToken(attribute), { optional: true }) === '';
  return (value) => bare || !!value;
}

export const isEmpty = (value: unknown): boolean => value == null || value === '';

/** An item's text: what `show` returns for a record; a typed text or a bare code as it is. */
export function itemText(item: unknown, show: ItemText | undefined): string {
  return asText(isRecord(item) ? show?.(item) : item);
}

/** A control's value as a new list, which is empty if the value is. */
export function itemsOf(value: unknown): unknown[] {
  if (Array.isArray(value)) return [...value];
  return isEmpty(value) ? [] : [value];
}
