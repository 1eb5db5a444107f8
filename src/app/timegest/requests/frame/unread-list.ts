import { Component, output } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { ownTexts } from '@core/config/own-texts';

/** Below a select whose list could not be read: closing the dialog would cost all that was typed. */
@Component({
  selector: 'unread-list',
  imports: [MatButton],
  template: `
    <span role="alert">{{ texts().unread }}</span>
    <button matButton type="button" (click)="again.emit()">{{ texts().again }}</button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      margin: calc(-1 * var(--kel-space-2)) 0 var(--kel-space-4);
      color: var(--mat-sys-error);
    }
  `,
})
export class UnreadList {
  readonly again = output();

  protected readonly texts = ownTexts({
    pt: { unread: 'Não foi possível ler a lista.', again: 'Tentar de novo' },
    en: { unread: 'The list could not be read.', again: 'Try again' },
  });
}
