import { Component, signal } from '@angular/core';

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
  readonly isOpen = signal(false);
  /** Fields that read a list as soon as they are made wait for this. */
  readonly wasOpened = signal(false);

  toggle(): void {
    this.isOpen.update((open) => !open);
    this.wasOpened.set(true);
  }
}
