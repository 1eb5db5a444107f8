import { Component, input, linkedSignal, output } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { ServerPicture } from '@framework/files/image/server-picture';
import { asText } from '@framework/values/texts';

/**
 * A card with a picture or an icon beside four short lines. The whole card is one button; a second
 * button removes it.
 */
@Component({
  selector: 'summary-card',
  imports: [MatIcon, MatIconButton, ServerPicture],
  template: `
    <button class="open" type="button" (click)="opened.emit()">
      <span class="picture">
        @if (shownPicture()) {
          <img alt="" [serverPicture]="shownPicture()" (error)="shownPicture.set('')" />
        } @else {
          <mat-icon>receipt</mat-icon>
        }
      </span>
      <span class="lines">
        <small>{{ above() }}</small>
        <b>{{ heading() }}</b>
        <span>{{ below() }}</span>
        <small>{{ detail() }}</small>
      </span>
    </button>
    <button
      matIconButton
      type="button"
      [attr.aria-label]="removeText() + ' ' + name()"
      (click)="removed.emit()"
    >
      <mat-icon>clear</mat-icon>
    </button>
  `,
  styleUrl: './summary-card.scss',
})
export class SummaryCard {
  /**
   * The picture's address on the server. If there is none, or it doesn't load, an icon shows
   * instead.
   */
  readonly picture = input('');
  readonly above = input('', { transform: asText });
  readonly heading = input('', { transform: asText });
  readonly below = input('', { transform: asText });
  readonly detail = input('', { transform: asText });
  /**
   * Part of the remove button's accessible name, which distinguishes it from those of the other
   * cards.
   */
  readonly name = input.required<string>();
  readonly opened = output();
  readonly removed = output();

  protected readonly shownPicture = linkedSignal(this.picture);
  protected readonly removeText = ownTexts({ pt: 'Remover', en: 'Remove' });
}
