import { inject, Injectable } from '@angular/core';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';

/** Opens and closes the two side navigations, which the shell state can only toggle. */
@Injectable({ providedIn: 'root' })
export class SidePanels {
  readonly #shell = inject(ToolbarService);
  #leftClosedByUser = false;

  /** The user's own switch. What they close opens again only at their word. */
  toggleLeftByUser(): void {
    this.#leftClosedByUser = this.#shell.getLeftSideNavToggleVal();
    this.#shell.toggleLeftSideNav();
  }

  /**
   * Opens the left panel for a screen that brings its own entries, unless the user has closed it.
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
