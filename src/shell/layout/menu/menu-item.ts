import { Component, input, viewChild } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { TourStep } from '@core/tour/tour-step';
import type { MenuItemList } from '@framework/frame/toolbar/menu-item';
import type { MenuContext } from './menu-context';

/**
 * One drop-down level of the "classic" menu. It has its own `mat-menu`, and contains itself again
 * for the next level: Material's arrow keys reach only items in the same template as their
 * `mat-menu`.
 */
@Component({
  selector: 'kel-menu-item',
  imports: [MatIcon, MatMenu, MatMenuItem, MatMenuTrigger, TourStep],
  templateUrl: './menu-item.html',
  styles: `
    @use '../chosen';

    .active {
      @include chosen.look;
    }
  `,
})
export class KelMenuItem {
  readonly context = input.required<MenuContext>();
  readonly items = input.required<MenuItemList>();
  /** The trigger that opens this level. */
  readonly parentMenu = input<MatMenuTrigger>();
  readonly panel = viewChild.required(MatMenu);
}
