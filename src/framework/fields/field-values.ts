import { HostAttributeToken, inject } from '@angular/core';
import { isRecord } from '@core/is-record';
import { asText } from '@framework/values/texts';

/** What a screen answers when asked for a text: false where its view configuration has none. */
export type Label = string | false | null | undefined;

// Declared as methods, so that a function over the caller's own item type fits.
interface ItemFunctions<T> {
  text(item: T): unknown;
  match(item: T, value: T): boolean;
}
export type ItemText<T = unknown> = ItemFunctions<T>['text'];
export type ItemMatch<T = unknown> = ItemFunctions<T>['match'];

/** For inputs. Unlike an HTML attribute, the empty text is false: screens answer so. */
export const asFlag = (value: unknown): boolean => !!value;

/**
 * As `asFlag`, but the bare attribute of this name switches it on. Call it in an injection context.
 */
export function asSwitch(attribute: string): (value: unknown) => boolean {
  const bare = inject(new HostAttributeToken(attribute), { optional: true }) === '';
  return (value) => bare || !!value;
}

export const isEmpty = (value: unknown): boolean => value == null || value === '';

/** A record's text comes from `show`. A typed text or a bare code stands for itself. */
export function itemText(item: unknown, show: ItemText | undefined): string {
  return asText(isRecord(item) ? show?.(item) : item);
}

/** What a control holds, as a list of its own. */
export function itemsOf(value: unknown): unknown[] {
  if (Array.isArray(value)) return [...value];
  return isEmpty(value) ? [] : [value];
}
