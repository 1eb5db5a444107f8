import { afterNextRender, DOCUMENT, effect, inject, Injector, untracked } from '@angular/core';

/**
 * Browsers drop the focus when the focused element is moved, removed or disabled. If a change of
 * the signals in `watched` does this within the grid, the element gets the focus back, or
 * `neighbour` if the element is gone or disabled.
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
