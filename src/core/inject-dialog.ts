import type { ComponentType } from '@angular/cdk/portal';
import { inject, Injectable, Injector } from '@angular/core';
import { MatDialog, type MatDialogConfig, type MatDialogRef } from '@angular/material/dialog';
import { GuardsCheckEnd, Router } from '@angular/router';
import { RepeatedPresses } from './presses';

export interface Dialogs {
  open<T, R = unknown>(component: ComponentType<T>, config?: MatDialogConfig): MatDialogRef<T, R>;
  isOpen(id: string): boolean;
  closeAll(): void;
}

/** The one way to open a dialog: with the caller's injector, so that it finds an area's own services. */
export function injectDialog(): Dialogs {
  const dialog = inject(MatDialog);
  const injector = inject(Injector);
  const presses = inject(RepeatedPresses);
  inject(BackButton);
  return {
    open: (component, config) => {
      presses.swallowRest();
      const opened = dialog.open(component, {
        injector,
        // Until a delayed focus came, keys would go to the page behind.
        delayFocusTrap: false,
        closeOnNavigation: false,
        ...config,
      });
      // When the dialog closes, the rest of the press that closed it would act on the page behind.
      opened.beforeClosed().subscribe(() => presses.swallowRest());
      return opened;
    },
    isOpen: (id) => !!dialog.getDialogById(id),
    closeAll: () => dialog.closeAll(),
  };
}

/** Closes the dialogs when the browser's "back" leaves the screen, and not while it may yet stay. */
@Injectable({ providedIn: 'root' })
class BackButton {
  constructor() {
    const dialog = inject(MatDialog);
    const router = inject(Router);
    router.events.subscribe((event) => {
      if (!(event instanceof GuardsCheckEnd) || !event.shouldActivate) return;
      const isBack = router.currentNavigation()?.trigger !== 'imperative';
      if (isBack && event.urlAfterRedirects !== router.url) dialog.closeAll();
    });
  }
}
