import { inject, Injectable } from '@angular/core';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';

/** Opens and closes the two side navigations, which the shell state can only toggle. */
@Injectable({ providedIn: 'root' })
export class SidePanels {
  readonly #shell = inject(ToolbarService);

  setLeft(open: boolean): void {
    if (this.#shell.getLeftSideNavToggleVal() !== open) this.#shell.toggleLeftSideNav();
  }

  setRight(open: boolean): void {
    if (this.#shell.getRightSideNavToggleVal() !== open) this.#shell.toggleRightSideNav();
  }
}
