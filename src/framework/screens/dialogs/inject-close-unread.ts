import type { MatDialogRef } from '@angular/material/dialog';
import { inject } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';

/**
 * Returns a function for a form whose view could not be loaded: it closes the form's dialog and
 * shows an error. The dialog's title and buttons come from that view, so it would show its spinner
 * for ever.
 */
export function injectCloseUnread(): (dialogRef: MatDialogRef<unknown>) => void {
  const bar = inject(MessageBar);
  const text = ownTexts({
    pt: 'Não foi possível abrir o formulário. Tente de novo.',
    en: 'The form could not be opened. Try again.',
  });
  return (dialogRef) => {
    bar.show({ message: text(), status: -1 }, LONG_MESSAGE_MS);
    dialogRef.close();
  };
}
