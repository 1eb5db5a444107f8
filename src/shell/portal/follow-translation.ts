import { DestroyRef, DOCUMENT, inject } from '@angular/core';

/**
 * A browser's translation takes a text out of the page and puts an element in its place, while Angular
 * goes on writing into the text, or removes it. This keeps the text aside until then, and puts back what
 * is left of it, to be translated anew. Call it in an injection context.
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
      // What a user writes in an editor may have such elements of its own.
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
