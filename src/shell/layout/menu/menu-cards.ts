import { Component, input } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { TourStep } from '@core/tour/tour-step';
import type { KelMenu } from './menu';

/** The page of an entry that has sub-entries: a card for each. */
@Component({
  selector: 'kel-menu-cards',
  imports: [MatIcon, TourStep],
  templateUrl: './menu-cards.html',
  styleUrl: './menu-cards.scss',
})
export class KelMenuCards {
  readonly menu = input.required<KelMenu>();
}
