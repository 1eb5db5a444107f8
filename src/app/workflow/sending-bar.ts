import { Component, input } from '@angular/core';
import { MatProgressBar } from '@angular/material/progress-bar';
import { ownTexts } from '@core/config/own-texts';

/** Says why the floating button is away. It lies over the top of the window, so nothing moves for it. */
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
