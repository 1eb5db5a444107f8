import { inject, Injectable } from '@angular/core';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';

/** Opens and closes the two side navigations, which `ToolbarService` can only toggle. */
@Injectable({ providedIn: 'root' })
export class SidePanels {
  readonly #shell = inject(ToolbarService);
  #leftClosedByUser = false;

  /** For the menu button. After the user has closed the panel, `offerLeft` doesn't open it. */
  toggleLeftByUser(): void {
    this.#leftClosedByUser = this.#shell.getLeftSideNavToggleVal();
    this.#shell.toggleLeftSideNav();
  }

  /**
   * Opens the left panel when the menu has a second level to show, unless the user has closed it.
   */
  offerLeft(): void {
    if (!this.#leftClosedByUser) this.setLeft(true);
  }

  setLeft(open: boolean): void {
    if (open) this.#leftClosedByUser = false;
    if (this.#shell.getLeftSideNavToggleVal() !== open) this.#shell.toggleLeftSideNav();
  }

  setRight(open: boolean): void {
    if (this.#shell.getRightSideNavToggleVal() !== open) this.#shell.toggleRightSideNav();
  }
}
