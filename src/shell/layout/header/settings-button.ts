import { Component, inject, input } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { ownTexts } from '@core/config/own-texts';
import { injectAppInfo } from '../inject-app-info';
import { isServed } from '../is-served';

/** Opens the configuration of a view. Shows only if an organisation has added the configurator. */
@Component({
  selector: 'kel-config-access',
  imports: [MatIconButton, MatIcon, RouterLink],
  template: `
    @if (isServed) {
      <a
        matIconButton
        [attr.aria-label]="name()"
        [routerLink]="address"
        [queryParams]="{ formGroup: link() }"
      >
        <mat-icon>settings</mat-icon>
      </a>
    }
  `,
})
export class KelConfigAccess {
  /** The name of the view to configure. */
  readonly link = input.required<string>();
  protected readonly address = injectAppInfo().uiConfigLink;
  protected readonly name = ownTexts({ pt: 'Configurações', en: 'Configurations' });
  protected readonly isServed = isServed(this.address, inject(ActivatedRoute));
}
