import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

/** A round photo, or an icon if there is none. `--size` sets its width. */
@Component({
  selector: 'kel-user-avatar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { 'aria-hidden': 'true' },
  template: `<span class="material-icons">person</span
    ><span [style.background-image]="image()"></span>`,
  styles: `
    :host {
      display: inline-grid;
      flex: none;
      width: var(--size, 36px);
      height: var(--size, 36px);
      overflow: hidden;
      border-radius: 50%;
      background: var(--mat-sys-primary-container);
      color: var(--mat-sys-on-primary-container);
    }
    span {
      grid-area: 1 / 1;
      background: center / cover;
    }
    .material-icons {
      place-self: center;
      font-size: calc(var(--size, 36px) * 0.66);
    }
  `,
})
export class UserAvatar {
  readonly photoUrl = input.required<string>();
  protected readonly image = computed(
    () => this.photoUrl() && `url(${JSON.stringify(this.photoUrl())})`,
  );
}
