import { Component, input, output, viewChild } from '@angular/core';
import type { MenuItem } from '@framework/frame/toolbar/menu-item';
import { KelMenu } from '../menu/menu';
import { KelProduct } from './product';

@Component({
  selector: 'kel-left-side-nav',
  imports: [KelMenu, KelProduct],
  template: `
    <kel-menu
      structure="sidenav"
      [secondLevel]="secondLevel()"
      [usePreloaded]="usePreloaded()"
      (selectMenu)="selectMenu.emit($event)"
    />
    @if (secondLevel()) {
      <kel-product />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-rows: minmax(0, 1fr) auto;
      height: 100%;
    }

    kel-product {
      margin-left: 56px;
    }
  `,
})
export class KelLeftSideNav {
  readonly secondLevel = input(false);
  readonly usePreloaded = input(false);
  readonly selectMenu = output<MenuItem | undefined>();
  readonly menu = viewChild.required(KelMenu);

  reload(): void {
    this.menu().reload();
  }
}
