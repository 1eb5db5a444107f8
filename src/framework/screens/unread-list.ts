import { Component, input, output } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { TryAgain } from './try-again';

/**
 * Says that a part of the screen, such as a field's list, could not be read, and offers another
 * try. Otherwise the user of a form would have to close it, and lose what they typed.
 */
@Component({
  selector: 'unread-list',
  imports: [TryAgain],
  template: `
    <span role="alert">{{ text() || listReadFailedText() }}</span>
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
  /** Replaces the default text, which is about a list. */
  readonly text = input('');
  readonly again = output();

  protected readonly listReadFailedText = ownTexts({
    pt: 'Não foi possível carregar a lista.',
    en: "The list couldn't be loaded.",
  });
}
