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
  /** Emits when a guided tour reaches the list, whose panel may be closed. */
  readonly reveal = output();
  protected readonly notifications = inject(Notifications);
}
