import { Component, inject } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { TourStep } from '@core/tour/tour-step';
import { Notifications } from './notifications';

@Component({
  selector: 'kel-alert-banner',
  imports: [MatButton, TourStep],
  templateUrl: './alert-banner.html',
  styleUrl: './alert-banner.scss',
})
export class KelAlertBanner {
  protected readonly notifications = inject(Notifications);
}
