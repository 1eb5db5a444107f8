import { Component, input, linkedSignal, output } from '@angular/core';

let placed = 0;

/**
 * Shows beside a disabled button why it's disabled. Place it even without a reason: a screen reader
 * only announces text that appears in an existing element. Give the button its `id` as
 * `aria-describedby`.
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
     * The reason shows after a second. Most replies come sooner, and it would only flash up.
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
  /**
   * Makes the reason a button. It emits `followed`, so that the parent component can show the
   * cause.
   */
  readonly leads = input<boolean | undefined>(false);
  readonly followed = output();

  readonly id = `held-back-${placed++}`;
  /** The user has clicked the disabled button, so the reason shows without the usual delay. */
  protected readonly isAsked = linkedSignal({ source: this.reason, computation: () => false });

  /** Shows the reason at once if the user clicks the disabled button. */
  protected hear({ target }: Event): void {
    const isOurs = target instanceof Element && target.closest(`[aria-describedby~=${this.id}]`);
    if (isOurs) this.isAsked.set(true);
  }
}
