import { firstValueFrom } from 'rxjs';
import { injectDialog } from '@core/inject-dialog';
import { AppConfirmationDialog } from '@framework/screens/dialogs/confirmation-dialog';
import type { DialogResult } from '@framework/screens/dialogs/dialog-data';

/** Gives the function that asks the user, and tells whether they confirmed. Needs the injection context. */
export function injectConfirm(): (title: string, message: string) => Promise<boolean> {
  const dialogs = injectDialog();
  return async (title, message) => {
    const dialog = dialogs.open<AppConfirmationDialog, DialogResult>(AppConfirmationDialog, {
      data: { title, message },
    });
    // Before it has closed, so that a button that was off meanwhile can take the focus back.
    const result = await firstValueFrom(dialog.beforeClosed(), { defaultValue: undefined });
    return result?.status === 1;
  };
}
