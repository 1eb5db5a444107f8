import createPurifier from 'dompurify';
import { withScheme } from '@framework/values/links';

const FORMS = 'form input button select option optgroup datalist textarea output fieldset label';

// An instance of our own, so that no other user of the library can loosen these rules.
const purifier = createPurifier();

purifier.setConfig({
  USE_PROFILES: { html: true },
  ADD_ATTR: ['target'],
  FORBID_TAGS: ['style', 'dialog', 'template', ...FORMS.split(' ')],
  // With these, the HTML could use the page's styles, change its Tab order, or cover its content.
  FORBID_ATTR: ['id', 'class', 'name', 'rel', 'role', 'tabindex', 'popover'],
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
});

// Old texts contain addresses without a scheme. And with a target other than "_blank", only
// "noopener" keeps the opened page from navigating ours.
purifier.addHook('afterSanitizeAttributes', (element) => {
  const [address, target] = ['href', 'target'].map((name) => element.getAttribute(name));
  if (address) element.setAttribute('href', withScheme(address));
  if (target && target !== '_blank') element.setAttribute('rel', 'noopener');
});

/**
 * Makes someone else's HTML safe to show. Formatting, lists, tables, pictures, links and `style`
 * attributes stay. Show it in a box with `contain: paint`, since a style can place text anywhere.
 */
export function cleanHtml(html: string): string {
  return purifier.sanitize(html);
}

/** Whether this address is safe in a `tag` element, by the rules of `cleanHtml`. */
export function isSafeAddress(tag: string, address: string): boolean {
  return purifier.isValidAttribute(tag, tag === 'a' ? 'href' : 'src', address);
}

/** False for markup without text or picture, such as an empty list that the browser left behind. */
export function showsSomething(html: string): boolean {
  const { body } = new DOMParser().parseFromString(cleanHtml(html), 'text/html');
  return /[^\s\u200b]/.test(body.textContent) || !!body.querySelector('img');
}
