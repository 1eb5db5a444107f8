import { firstValueFrom } from 'rxjs';
import { injectDialog } from '@core/inject-dialog';
import { AppConfirmationDialog } from '@framework/screens/dialogs/confirmation-dialog';
import type { DialogResult } from '@framework/screens/dialogs/dialog-data';

/**
 * Returns a function that asks the user to confirm, and resolves to whether they did. Call it in an
 * injection context.
 */
export function injectConfirm(): (title: string, message: string) => Promise<boolean> {
  const dialogs = injectDialog();
  return async (title, message) => {
    const dialog = dialogs.open<AppConfirmationDialog, DialogResult>(AppConfirmationDialog, {
      data: { title, message },
    });
    // Don't wait until the dialog has closed. It then returns the focus to the button that opened
    // it, which must be enabled again by that time.
    const result = await firstValueFrom(dialog.beforeClosed(), { defaultValue: undefined });
    return result?.status === 1;
  };
}
