import { BreakpointObserver, Breakpoints } from '@angular/cdk/layout';
import { Directive, inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { FormBase } from '@framework/screens/bases/form-base';
import type { ViewConfig } from '@framework/view-config/view-config';

export interface FileDialogData {
  /**
   * Decides which part of the view the dialog reads, except in the mode "view": `edit` with an id,
   * `insert` without one.
   */
  id?: string;
  /** The opener's view. */
  viewConfig?: ViewConfig | null;
  /** "view", "add", "edit" or "insert"; ignores case. */
  mode: string;
}

/** A dialog that has no view of its own, but reads its opener's. */
@Directive()
export abstract class FileDialogBase<D extends FileDialogData> extends FormBase {
  readonly data = inject<D>(MAT_DIALOG_DATA);
  protected readonly ownDialog = inject<MatDialogRef<unknown>>(MatDialogRef);
  protected readonly isExtraSmall = inject(BreakpointObserver).isMatched(Breakpoints.XSmall);

  constructor() {
    super();
    this.dialogRef.set(this.ownDialog);
    this.viewConfig.set(this.data.viewConfig ?? undefined);
    // Where the opener gives no view, the general view still gives the dialog its buttons.
    this.viewName.set(this.viewService.getAppName());
    this.ownDialog.addPanelClass('kel-wide-dialog');
    this.id.set(this.data.id);
    this.mode.set(this.data.mode.toLowerCase());
  }

  /** Closes the dialog at once and without a result, whatever has changed. */
  closeD(): void {
    this.ownDialog.close();
  }
}
