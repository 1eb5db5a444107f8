import { Component, input, signal, type OnInit } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatTooltip } from '@angular/material/tooltip';
import { ownTexts } from '@core/config/own-texts';
import type { GuidesService, Tour } from './guides-service';

/** Starts the guided tour of a view, where there is one. */
@Component({
  selector: 'kel-guias-access',
  imports: [MatIconButton, MatIcon, MatTooltip],
  template: `
    @if (tour(); as tour) {
      <button
        matIconButton
        [attr.aria-label]="name()"
        [matTooltip]="tour.titulo"
        (click)="guiasService()?.startTour(tour)"
      >
        <mat-icon>help_outline</mat-icon>
      </button>
    }
  `,
})
export class KelGuiasAccess implements OnInit {
  readonly viewName = input.required<string>();
  readonly guiasService = input<GuidesService>();
  protected readonly name = ownTexts({ pt: 'Guias', en: 'Guides' });
  protected readonly tour = signal<Tour | undefined>(undefined);

  async ngOnInit(): Promise<void> {
    const tours = await this.guiasService()?.getTours();
    this.tour.set(tours?.find((tour) => tour.viewName === this.viewName()));
  }
}
