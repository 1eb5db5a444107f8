import { Component, input, output } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { TryAgain } from './try-again';

/** In a field whose list could not be read: closing the form would cost all that was typed. */
@Component({
  selector: 'unread-list',
  imports: [TryAgain],
  template: `
    <span role="alert">{{ text() || listUnread() }}</span>
    <try-again (again)="again.emit()" />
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
  /** In place of the sentence about a list. */
  readonly text = input('');
  readonly again = output();

  protected readonly listUnread = ownTexts({
    pt: 'Não foi possível ler a lista.',
    en: 'The list could not be read.',
  });
}
