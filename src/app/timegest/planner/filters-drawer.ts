import { Component, ElementRef, inject, signal } from '@angular/core';

/** The sheet of filters above a planner. It is closed at first. */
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
  readonly isOpen = signal(false);
  /** Fields that read a list as soon as they are made wait for this. */
  readonly wasOpened = signal(false);

  toggle(): void {
    // Its button stays in view, however far down a large team the reader is.
    const isAbove = this.#host.getBoundingClientRect().top < 0;
    this.isOpen.update((open) => isAbove || !open);
    this.wasOpened.set(true);
    if (isAbove) this.#host.scrollIntoView();
  }
}
