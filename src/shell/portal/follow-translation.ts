import { DestroyRef, DOCUMENT, inject } from '@angular/core';

/**
 * Keeps the page up to date while the browser translates it. The browser replaces each text node by
 * an element, but Angular still updates or removes the old node. After an update, the old node
 * returns to the page, to be translated again. After a removal, the translation is removed too.
 * Call it in an injection context.
 */
export function followTranslation(): void {
  const places = new WeakMap<Node, ChildNode>();
  const changes = new MutationObserver((records) => {
    for (const { target, removedNodes, addedNodes, previousSibling, nextSibling } of records) {
      if (!target.isConnected) {
        const aside = target.parentNode ?? target;
        places.get(aside)?.replaceWith(aside);
        continue;
      }
      // Text that the user writes in an editor may contain `<font>` elements of its own.
      if ((target as HTMLElement).isContentEditable) continue;
      const [text] = removedNodes;
      const around = [addedNodes[0], previousSibling, nextSibling];
      const place = around.find((node) => node?.nodeName === 'FONT');
      if (!(text instanceof Text) || text.isConnected || !place) continue;
      const aside = new DocumentFragment();
      aside.append(text);
      places.set(aside, place as ChildNode);
      changes.observe(aside, { characterData: true, childList: true, subtree: true });
    }
  });
  changes.observe(inject(DOCUMENT).body, { childList: true, subtree: true });
  inject(DestroyRef).onDestroy(() => changes.disconnect());
}
