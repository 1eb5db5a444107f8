import { computed, Directive, input } from '@angular/core';
import { withLinksInNewTab } from '@framework/values/links';

/** Shows a text of HTML without its scripts, event attributes and unsafe addresses. */
@Directive({ selector: '[sanitizeHtml]', host: { '[innerHTML]': 'html()' } })
export class SanitizeHtml {
  readonly sanitizeHtml = input('');
  protected readonly html = computed(() => withLinksInNewTab(this.sanitizeHtml()));
}
