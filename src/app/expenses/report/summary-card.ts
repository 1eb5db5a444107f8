import { Component, input, linkedSignal, output } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { ServerPicture } from '@framework/files/image/server-picture';
import { asText } from '@framework/values/texts';

/** A picture or badge beside four short lines. The card is one button, with another to remove it. */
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
  /** Its address on the server. The badge stands in for a picture that does not load. */
  readonly picture = input('');
  readonly above = input('', { transform: asText });
  readonly heading = input('', { transform: asText });
  readonly below = input('', { transform: asText });
  readonly detail = input('', { transform: asText });
  /** Tells this card's remove button from the others. */
  readonly name = input.required<string>();
  readonly opened = output();
  readonly removed = output();

  protected readonly shownPicture = linkedSignal(this.picture);
  protected readonly removeText = ownTexts({ pt: 'Remover', en: 'Remove' });
}
