import { Component, input, linkedSignal, output } from '@angular/core';

let placed = 0;

/**
 * Says beside a button that is off why it is. The element is there before its text, which a screen
 * reader would else not read out, and the button names its `id` as its description.
 */
@Component({
  selector: 'held-back',
  template: `
    @if (reason()) {
      <span [style.animation-delay]="isAsked() ? '0s' : null">
        @if (leads()) {
          <button type="button" (click)="followed.emit()">{{ reason() }}</button>
        } @else {
          {{ reason() }}
        }
      </span>
    }
  `,
  styles: `
    :host {
      flex: 1 1 8rem;
      min-width: 0;
      color: var(--mat-sys-on-surface-variant);
      font: var(--mat-sys-body-small);
      text-align: start;
    }

    /*
     * The reason shows after a second: most answers come before anyone could read what is awaited.
     */
    span {
      display: block;
      overflow: hidden;
      animation: wait 0s 1s backwards;
    }

    button {
      padding: 0;
      border: 0;
      background: none;
      color: var(--mat-sys-primary);
      font: inherit;
      text-align: start;
      text-decoration: underline;
      cursor: pointer;
    }

    @keyframes wait {
      from {
        visibility: hidden;
        height: 0;
      }
    }
  `,
  host: { role: 'status', '[id]': 'id', '(document:click)': 'hear($event)' },
})
export class HeldBack {
  readonly reason = input<string | undefined>('');
  /** Whether the reason can be pressed, and leads the user to its cause. */
  readonly leads = input<boolean | undefined>(false);
  readonly followed = output();

  readonly id = `held-back-${placed++}`;
  /** The user has pressed the button all the same, so this reason shows at once. */
  protected readonly isAsked = linkedSignal({ source: this.reason, computation: () => false });

  /** A press on the button while it is off is lost, so its user is told at once why. */
  protected hear({ target }: Event): void {
    const isOurs = target instanceof Element && target.closest(`[aria-describedby~=${this.id}]`);
    if (isOurs) this.isAsked.set(true);
  }
}
