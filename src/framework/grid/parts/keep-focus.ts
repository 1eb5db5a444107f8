import { afterNextRender, DOCUMENT, effect, inject, Injector, untracked } from '@angular/core';

/**
 * A browser drops the focus of an element that is moved, removed or switched off. When drawing
 * what `watched` reads does that within the grid, the focus goes back, or on to `neighbour`.
 */
export function keepFocus(
  watched: () => unknown,
  neighbour: (lost: HTMLElement) => HTMLElement | null | undefined,
): void {
  const document = inject(DOCUMENT);
  const injector = inject(Injector);
  effect(() => {
    watched();
    const held = document.activeElement;
    if (!(held instanceof HTMLElement) || !held.closest('kel-ng-ui-datatable')) return;
    const restore = () => {
      const now = document.activeElement;
      if (now !== document.body && !now?.matches(':disabled')) return;
      const isUsable = held.isConnected && !held.matches(':disabled');
      (isUsable ? held : neighbour(held))?.focus({ preventScroll: !isUsable });
    };
    untracked(() => afterNextRender(restore, { injector }));
  });
}
