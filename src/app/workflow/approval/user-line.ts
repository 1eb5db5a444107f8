import { Component, input } from '@angular/core';
import { UserAvatar } from '@core/auth/user-avatar';

@Component({
  selector: 'user-line',
  imports: [UserAvatar],
  template: `
    <kel-user-avatar [photoUrl]="photo()" />
    <span>
      {{ name() || key() }}
      @if (name()) {
        <small>{{ key() }}</small>
      }
    </span>
    <ng-content />
  `,
  styles: `
    :host {
      --size: 40px;

      display: flex;
      align-items: center;
      gap: var(--kel-space-3);
      min-height: 48px;
      color: var(--mat-sys-on-surface);
    }

    span {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }

    small {
      display: block;
      color: var(--mat-sys-on-surface-variant);
      font: var(--mat-sys-body-small);
    }
  `,
})
export class UserLine {
  readonly photo = input('');
  readonly name = input<string>();
  readonly key = input<string>();
}
