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

/** Use this to open any dialog: it gets the caller's injector, and so the services of its area. */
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
        // With a delay, the first keys typed would go to the page behind the dialog.
        delayFocusTrap: false,
        closeOnNavigation: false,
        ...config,
      });
      // If a double click closes the dialog, its second click must not act on the page behind.
      opened.beforeClosed().subscribe(() => presses.swallowRest());
      return opened;
    },
    isOpen: (id) => !!dialog.getDialogById(id),
    closeAll: () => dialog.closeAll(),
  };
}

/** Closes all dialogs when the browser's "back" leaves the screen, once the guards allow it. */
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
