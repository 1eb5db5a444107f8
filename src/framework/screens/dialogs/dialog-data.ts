import type { TemplateRef } from '@angular/core';
import type { ViewConfig } from '@framework/view-config/view-config';

export interface ConfirmDialogData {
  title: string | false;
  subtitle?: string | false;
  message: string | false;
}

/** 1 confirmed, -1 cancelled. A dialog closed in any other way gives no result. */
export interface DialogResult {
  status: 1 | -1;
}

export interface GenericFormDialogData {
  /** Rendered with the context `data`, `viewConfig`, `dialogRef` and `dialog`. */
  template: TemplateRef<unknown>;
  viewConfig?: ViewConfig;
  subtitle?: string | false;
  /** The confirm button stays enabled while the form submits. */
  confirmStaysOn?: boolean;
  /** Whatever else the screen passes on to its form. */
  [key: string]: unknown;
}
