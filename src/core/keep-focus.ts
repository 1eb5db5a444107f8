import { DestroyRef, DOCUMENT, inject } from '@angular/core';

/** Marks a container that has the focus because no control has it. styles.scss hides its ring. */
const RESTING = 'data-focus-resting';

/** Whether no control has the focus. A screen that knows a better place may then move it there. */
export function isFocusAdrift(page: Document): boolean {
  const active = page.activeElement;
  return !active || active === page.body || active.hasAttribute(RESTING);
}

/**
 * When the control that has the focus is removed, hidden or disabled, hands the focus to the open
 * dialog, else to the main content or its heading, as soon as one of them can take it. A press on a
 * scroll bar doesn't take it out of a text box, so that the user can go on typing. From any other
 * control it does: keys must then scroll, and not press a button or choose an option. The root calls
 * this once, in an injection context, for every screen.
 */
export function keepFocus(): void {
  const page = inject(DOCUMENT);
  let holder: Element | undefined;
  let isLost = false;
  let frame = 0;

  function check(): void {
    frame = 0;
    // Keep an earlier `true`: the element may be shown again without the focus.
    isLost ||= !!holder && !canHoldFocus(holder);
    if (!isLost) return;
    const active = page.activeElement;
    if (active !== page.body && active !== holder) return;
    const place = restingPlace(page);
    // Wait while the next screen loads: the main content still has the previous screen's name.
    if (place && !place.querySelector('main kel-ng-ui-preloader')) rest(place);
  }

  // Check a frame later: a dialog or menu that closes may still return the focus by itself.
  const checkSoon = () => (frame ||= holder ? requestAnimationFrame(check) : 0);
  // Not every browser sends an event when the focused element is removed.
  const changes = new MutationObserver(checkSoon);
  changes.observe(page.body, {
    subtree: true,
    childList: true,
    attributeFilter: ['hidden', 'disabled', 'inert', 'class', 'style'],
  });

  function follow({ target }: Event): void {
    holder = target as Element;
    isLost = false;
  }
  page.addEventListener('focusin', follow);

  function stay(press: MouseEvent): void {
    const isTyping = page.activeElement?.matches(':read-write');
    if (isTyping && isOnScrollBar(press)) press.preventDefault();
  }
  page.addEventListener('mousedown', stay);

  inject(DestroyRef).onDestroy(() => {
    page.removeEventListener('focusin', follow);
    page.removeEventListener('mousedown', stay);
    changes.disconnect();
    cancelAnimationFrame(frame);
  });
}

function isOnScrollBar({ target, offsetX, offsetY }: MouseEvent): boolean {
  const element = target as Element;
  const { overflow, resize } = getComputedStyle(element);
  // The handle that resizes an element is on its scroll bar, and would stop working.
  if (!/auto|scroll/.test(overflow) || resize !== 'none') return false;
  const { clientWidth, clientHeight, scrollWidth, scrollHeight } = element;
  const isRight = scrollHeight > clientHeight && offsetX >= clientWidth;
  return isRight || (scrollWidth > clientWidth && offsetY >= clientHeight);
}

function canHoldFocus(element: Element): boolean {
  return (
    element.isConnected &&
    !element.matches(':disabled, [hidden], [hidden] *, [inert] *') &&
    element.checkVisibility?.({ visibilityProperty: true }) !== false
  );
}

function restingPlace(page: Document): HTMLElement | undefined {
  const usable = (selector: string) =>
    [...page.querySelectorAll<HTMLElement>(selector)].filter(canHoldFocus);
  return usable('mat-dialog-container').at(-1) ?? usable('main, [role=main], h1')[0];
}

function rest(place: HTMLElement): void {
  if (!place.hasAttribute('tabindex')) place.tabIndex = -1;
  place.setAttribute(RESTING, '');
  place.addEventListener('blur', () => place.removeAttribute(RESTING), { once: true });
  place.focus({ preventScroll: true });
}
