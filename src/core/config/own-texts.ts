import { computed, inject, type Signal } from '@angular/core';
import { CurrentValues } from './current-values';

/**
 * Returns the texts in the current language. For texts that aren't in a view file, such as names of
 * icon buttons, or what to do if the server is unreachable. Call it in an injection context.
 */
export function ownTexts<T>(texts: { pt: T; en: NoInfer<T> }): Signal<T> {
  const { language } = inject(CurrentValues);
  return computed(() => (language() === 'en' ? texts.en : texts.pt));
}
