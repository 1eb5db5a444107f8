import { Component, inject } from '@angular/core';
import { MatBadge } from '@angular/material/badge';
import { MatIconButton } from '@angular/material/button';
import { MatDivider } from '@angular/material/divider';
import { MatIcon } from '@angular/material/icon';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import { Notifications } from './notifications';

@Component({
  selector: 'kel-notifs-bell',
  imports: [
    MatBadge,
    MatIconButton,
    MatDivider,
    MatIcon,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    TourStep,
  ],
  templateUrl: './notifs-bell.html',
  styles: `
    :host,
    .badged {
      display: flex;
    }

    small {
      display: block;
      color: var(--mat-sys-on-surface-variant);
      font: var(--mat-sys-body-small);
    }
  `,
})
export class KelNotifsBell {
  protected readonly notifications = inject(Notifications);
  protected readonly name = ownTexts({ pt: 'Notificações', en: 'Notifications' });
}
