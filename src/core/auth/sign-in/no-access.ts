import { Location } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { AuthService } from '../auth-service';

@Component({
  selector: 'kel-ng-auth-noaccess',
  template: `
    <span class="material-icons" aria-hidden="true">lock</span>
    <p>
      {{ noAccess() || auth.getAuthOptionsVal('labelNoAccess') }}<br />
      <a href="#" (click)="goBack($event)">{{ back() || auth.getAuthOptionsVal('labelBack') }}</a>
    </p>
  `,
  styleUrl: './no-access.scss',
})
export class KelNgAuthNoaccess {
  readonly #location = inject(Location);
  protected readonly auth = inject(AuthService);

  readonly noAccess = input<string>();
  readonly back = input<string>();

  goBack(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.#location.back();
  }
}
