import createPurifier from 'dompurify';
import { withScheme } from '@framework/values/links';

const FORMS = 'form input button select option optgroup datalist textarea output fieldset label';

// An instance of our own, so that no other user of the library can loosen these rules.
const purifier = createPurifier();

purifier.setConfig({
  USE_PROFILES: { html: true },
  ADD_ATTR: ['target'],
  FORBID_TAGS: ['style', 'dialog', 'template', ...FORMS.split(' ')],
  // These would borrow the page's styles, or a place in its order of focus or above its layers.
  FORBID_ATTR: ['id', 'class', 'name', 'rel', 'role', 'tabindex', 'popover'],
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
});

// Texts stored long ago have addresses without a scheme. And only "_blank" keeps the opened page
// from steering ours by itself.
purifier.addHook('afterSanitizeAttributes', (element) => {
  const [address, target] = ['href', 'target'].map((name) => element.getAttribute(name));
  if (address) element.setAttribute('href', withScheme(address));
  if (target && target !== '_blank') element.setAttribute('rel', 'noopener');
});

/**
 * Someone else's HTML, fit to be shown: formatting, lists, tables, pictures, links and `style`
 * attributes stay. Show it in a box with `contain: paint`, since a style can place a text anywhere.
 */
export function cleanHtml(html: string): string {
  return purifier.sanitize(html);
}

/** Whether cleaning would leave this address in its element. */
export function isSafeAddress(tag: string, address: string): boolean {
  return purifier.isValidAttribute(tag, tag === 'a' ? 'href' : 'src', address);
}

/** False for markup without text or picture, such as the list that a browser leaves when emptied. */
export function showsSomething(html: string): boolean {
  const { body } = new DOMParser().parseFromString(cleanHtml(html), 'text/html');
  return /[^\s\u200b]/.test(body.textContent) || !!body.querySelector('img');
}
