import type { ComponentType } from '@angular/cdk/portal';
import { inject, Injector } from '@angular/core';
import { MatDialog, type MatDialogConfig, type MatDialogRef } from '@angular/material/dialog';

export interface Dialogs {
  open<T, R = unknown>(component: ComponentType<T>, config?: MatDialogConfig): MatDialogRef<T, R>;
  isOpen(id: string): boolean;
  closeAll(): void;
}

/** The one way to open a dialog: with the caller's injector, so that it finds an area's own services. */
export function injectDialog(): Dialogs {
  const dialog = inject(MatDialog);
  const injector = inject(Injector);
  return {
    // Until a delayed focus came, keys would go to the page behind.
    open: (component, config) =>
      dialog.open(component, { injector, delayFocusTrap: false, ...config }),
    isOpen: (id) => !!dialog.getDialogById(id),
    closeAll: () => dialog.closeAll(),
  };
}
