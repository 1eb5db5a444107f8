import { computed, inject, type Signal } from '@angular/core';
import { CurrentValues } from './current-values';

/**
 * The few texts that no view configuration carries (names of icon buttons, what to do when the
 * server is out of reach), in the language in use. Call it in an injection context.
 */
export function ownTexts<T>(texts: { pt: T; en: NoInfer<T> }): Signal<T> {
  const { language } = inject(CurrentValues);
  return computed(() => (language() === 'en' ? texts.en : texts.pt));
}
