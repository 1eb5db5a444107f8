import type { Page } from '@playwright/test';

/** From a small phone to a desktop. 853 and 640 px are a laptop's 1280 at 150 and 200 % zoom. */
export const WIDTHS = [320, 600, 640, 768, 853, 1024, 1280];

/**
 * The space that a phone's clock and home indicator take up. At 853 px the phone lies on its side,
 * with its camera on the left or right.
 */
export const insetsAt = (width: number) =>
  width === 853
    ? { top: 0, right: 59, bottom: 21, left: 59 }
    : { top: 59, right: 0, bottom: 34, left: 0 };

/** Elements that cover others on purpose, or are covered on purpose. */
const MEANT = [
  '.mdc-floating-label', // lies over its input while that is empty
  '.mat-mdc-tab-label-container', // further tabs lie under the arrow buttons
  '.mat-badge-content',
  '.photo > .remove',
  '.event.joins-before', // later days of an event: the text of its first day runs over them
  '.floatcontainer', // the floating button, which never covers the end of a page
].join();

/**
 * Lists texts and inputs that are cut off, covered, outside the window or under the phone's clock
 * or camera, and elements that scroll sideways.
 */
export async function misfitsOn(page: Page, width: number): Promise<string[]> {
  // tsx wraps each named function in a call of `__name`, which the page doesn't have.
  await page.evaluate('globalThis.__name = (it) => it');
  const given = { meant: MEANT, insets: insetsAt(width) };
  return page.evaluate(({ meant, insets }) => {
    const faults = new Set<string>();
    const layers = '.cdk-overlay-pane, kel-ng-http-snackbar';
    const pieces: { element: Element; name: string; box: DOMRect; layer: Element | null }[] = [];

    const kindOf = ({ localName, classList }: Element) => [localName, ...classList].join('.');
    const isSeen = ({ width, height }: DOMRect) => width > 2 && height > 4;
    function meet(a: DOMRect, b: DOMRect): DOMRect {
      const [left, top] = [Math.max(a.left, b.left), Math.max(a.top, b.top)];
      const [right, bottom] = [Math.min(a.right, b.right), Math.min(a.bottom, b.bottom)];
      return new DOMRect(left, top, Math.max(0, right - left), Math.max(0, bottom - top));
    }

    /** Adds the visible part of a box: the part that no element around it cuts off. */
    function add(element: Element, box: DOMRect, text: string): void {
      const name = `"${text.trim().replace(/\s+/g, ' ').slice(0, 40)}"`;
      let shown = box;
      for (let it: Element | null = element; it && isSeen(shown); it = it.parentElement) {
        const { clip, clipPath, opacity, overflowX, textOverflow, position } = getComputedStyle(it);
        if (clip !== 'auto' || clipPath !== 'none' || opacity === '0') return;
        if (position === 'fixed') {
          const inside = meet(shown, new DOMRect(0, 0, innerWidth, innerHeight));
          if (shown.width - inside.width > 2 || shown.height - inside.height > 2)
            faults.add(`beside the window: ${name}`);
          break;
        }
        if (overflowX === 'visible') continue;
        const inside = meet(shown, it.getBoundingClientRect());
        const isCut = /hidden|clip/.test(overflowX) && textOverflow !== 'ellipsis';
        if (isCut && shown.width - inside.width > 2) faults.add(`cut: ${name} by ${kindOf(it)}`);
        shown = inside;
      }
      // Menus, dialogs and messages may cover the page, so only pieces of one layer are compared.
      const layer = element.closest(layers);
      if (!isSeen(shown)) return;
      pieces.push({ element, name, box: shown, layer });
      // The bottom doesn't count: users can scroll what lies under the home indicator.
      const { left, right, top } = shown;
      if (top < insets.top || left < insets.left || right > innerWidth - insets.right)
        faults.add(`below the phone's clock or camera: ${name}`);
    }

    for (const element of document.querySelectorAll('body *')) {
      if (!element.checkVisibility({ visibilityProperty: true }) || element.closest(meant))
        continue;
      const { overflowX } = getComputedStyle(element);
      if (/auto|scroll/.test(overflowX) && element.scrollWidth > element.clientWidth + 1)
        faults.add(`scrolls sideways: ${kindOf(element)}`);
      if (element.matches('input, textarea'))
        add(element, element.getBoundingClientRect(), element.id);
      for (const node of element.childNodes) {
        if (!(node instanceof Text) || !node.data.trim()) continue;
        const range = document.createRange();
        range.selectNodeContents(node);
        for (const box of range.getClientRects()) add(element, box, node.data);
      }
    }

    /** The element that covers the piece at this point, if any. It must have a background. */
    const coverOf = ({ element, layer }: (typeof pieces)[0], x: number, y: number) => {
      const stack = document.elementsFromPoint(x, y);
      const own = stack.findIndex((it) => it.contains(element) || element.contains(it));
      return stack
        .slice(0, Math.max(0, own))
        .find(
          (it) =>
            /^rgb\(/.test(getComputedStyle(it).backgroundColor) &&
            it.closest(layers) === layer &&
            !it.closest(meant),
        );
    };

    pieces.forEach((one, at) => {
      const { left, right, top, height } = one.box;
      const cover = [left + 2, right - 2]
        .map((x) => coverOf(one, x, top + height / 2))
        .find((it) => it);
      if (cover) faults.add(`covered: ${one.name} by ${kindOf(cover)}`);
      for (const other of pieces.slice(at + 1)) {
        const [a, b] = [one.element, other.element];
        if (one.layer !== other.layer || a.contains(b) || b.contains(a)) continue;
        if (isSeen(meet(one.box, other.box)))
          faults.add(`over one another: ${one.name} and ${other.name}`);
      }
    });
    return [...faults];
  }, given);
}
