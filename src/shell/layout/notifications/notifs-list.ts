import { Component, inject, output } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { TourStep } from '@core/tour/tour-step';
import { Notifications } from './notifications';

@Component({
  selector: 'kel-notifs-list',
  imports: [MatButton, TourStep],
  templateUrl: './notifs-list.html',
  styleUrl: './notifs-list.scss',
})
export class KelNotifsList {
  /** A guided tour has come to the list, which may lie in a closed panel. */
  readonly reveal = output();
  protected readonly notifications = inject(Notifications);
}
