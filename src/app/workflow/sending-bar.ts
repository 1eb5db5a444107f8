import { Component, input } from '@angular/core';
import { MatProgressBar } from '@angular/material/progress-bar';
import { ownTexts } from '@core/config/own-texts';

/**
 * Shows that a decision is being sent, while the floating button is hidden. It lies over the top of
 * the window, so that nothing else moves.
 */
@Component({
  selector: 'sending-bar',
  imports: [MatProgressBar],
  template: `
    @if (shown()) {
      <mat-progress-bar mode="indeterminate" [attr.aria-label]="name()" />
    }
  `,
  styles: ':host { position: fixed; inset: var(--kel-inset-top) 0 auto; z-index: 10 }',
})
export class SendingBar {
  readonly shown = input(false);
  protected readonly name = ownTexts({ pt: 'A enviar a decisão', en: 'Sending the decision' });
}
