import { DestroyRef, DOCUMENT, inject } from '@angular/core';

/**
 * A browser's translation puts an element of its own in a text's place, and Angular goes on writing
 * into the text. Whenever it does, this puts the text back, to be translated anew. Call it in an
 * injection context.
 */
export function followTranslation(): void {
  const places = new WeakMap<Node, ChildNode>();
  const changes = new MutationObserver((records) => {
    for (const { target, removedNodes, addedNodes, previousSibling, nextSibling } of records) {
      if (!target.isConnected) places.get(target)?.replaceWith(target);
      const [text] = removedNodes;
      const around = [addedNodes[0], previousSibling, nextSibling];
      const place = around.find((node) => node?.nodeName === 'FONT');
      if (!(text instanceof Text) || !place) continue;
      places.set(text, place as ChildNode);
      changes.observe(text, { characterData: true });
    }
  });
  changes.observe(inject(DOCUMENT).body, { childList: true, subtree: true });
  inject(DestroyRef).onDestroy(() => changes.disconnect());
}
