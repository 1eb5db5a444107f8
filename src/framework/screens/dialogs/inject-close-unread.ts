import type { MatDialogRef } from '@angular/material/dialog';
import { inject } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';

/**
 * Closes the dialog of a form whose view can't be had, and says why: its title and buttons come
 * from that view, and it would wait for them for ever.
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
