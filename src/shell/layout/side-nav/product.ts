import { ChangeDetectionStrategy, Component } from '@angular/core';
import { injectAppInfo } from '../inject-app-info';

/** The product's logo and version, at the foot of the menu. */
@Component({
  selector: 'kel-product',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <a class="product-logo" target="_blank" rel="noopener" [href]="appInfo.link">
      <img src="assets/img/kel/productLogo.png" width="20" height="20" alt="" />
      {{ appInfo.name }}
    </a>
    v{{ appInfo.version }}
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      column-gap: var(--kel-space-2);
      padding: 0 var(--kel-space-4);
      color: var(--mat-sys-on-surface-variant);
      font: var(--mat-sys-body-small);
    }

    a {
      display: flex;
      align-items: center;
      gap: var(--kel-space-2);
      height: var(--kel-space-12);
      color: inherit;
      font: var(--mat-sys-title-small);
      text-decoration: none;
      outline-offset: -2px;
    }
  `,
})
export class KelProduct {
  protected readonly appInfo = injectAppInfo();
}
