import { Component, ElementRef, inject, signal } from '@angular/core';
import { RepeatedPresses } from '@core/presses';

/** The filters above a planning grid, in a drawer that is closed at first. */
@Component({
  selector: 'filters-drawer',
  template: `<div>
    <div class="sheet"><ng-content /></div>
  </div>`,
  styleUrl: './filters-drawer.scss',
  host: { '[class.open]': 'isOpen()', '[attr.inert]': 'isOpen() ? null : ""' },
})
export class FiltersDrawer {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #presses = inject(RepeatedPresses);
  readonly isOpen = signal(false);
  /** True once the drawer has been open. Until then, fields needn't load their lists. */
  readonly wasOpened = signal(false);

  toggle(): void {
    // Otherwise a double click would hit what the drawer moves under the pointer, such as "add all".
    this.#presses.swallowRest();
    // The drawer's button may still be visible when the drawer itself is out of sight above. In
    // that case, open the drawer and scroll up to it.
    const isAbove = this.#host.getBoundingClientRect().top < 0;
    this.isOpen.update((open) => isAbove || !open);
    this.wasOpened.set(true);
    if (isAbove) this.#host.scrollIntoView();
  }
}
