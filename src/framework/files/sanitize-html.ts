import { Directive, input } from '@angular/core';

/** Shows a text of HTML without its scripts, event attributes and unsafe addresses. */
@Directive({ selector: '[sanitizeHtml]', host: { '[innerHTML]': 'sanitizeHtml()' } })
export class SanitizeHtml {
  readonly sanitizeHtml = input('');
}
