import { NgTemplateOutlet } from '@angular/common';
import { Component, input, signal, type TemplateRef } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';

/** Shows one slide at a time, as wide as there is room. */
@Component({
  selector: 'kel-carousel',
  imports: [MatIcon, MatIconButton, NgTemplateOutlet],
  template: `
    <div class="window">
      <div class="track" [style.translate]="shown() * -100 + '%'">
        @for (slide of slides(); track $index) {
          <div class="slide" [inert]="$index !== shown()">
            <ng-container *ngTemplateOutlet="template(); context: { $implicit: slide }" />
          </div>
        }
      </div>
    </div>
    <div class="arrows">
      <button
        matIconButton
        type="button"
        [attr.aria-label]="texts().previous"
        disabledInteractive
        [disabled]="shown() === 0"
        (click)="step(-1)"
      >
        <mat-icon>chevron_left</mat-icon>
      </button>
      {{ shown() + 1 }} / {{ slides().length }}
      <button
        matIconButton
        type="button"
        [attr.aria-label]="texts().next"
        disabledInteractive
        [disabled]="shown() === slides().length - 1"
        (click)="step(1)"
      >
        <mat-icon>chevron_right</mat-icon>
      </button>
    </div>
  `,
  styles: `
    .window {
      overflow: clip;
    }

    .track {
      display: flex;
      transition: translate 300ms;
    }

    .slide {
      display: grid;
      flex: 0 0 100%;
      min-width: 0;
    }

    .arrows {
      display: flex;
      align-items: center;
      justify-content: center;
    }
  `,
})
export class KelCarousel {
  readonly slides = input.required<unknown[]>();
  readonly template = input.required<TemplateRef<unknown>>();

  protected readonly shown = signal(0);
  protected readonly texts = ownTexts({
    pt: { previous: 'Anterior', next: 'Seguinte' },
    en: { previous: 'Previous', next: 'Next' },
  });

  /** Ignores clicks on a disabled arrow, which stays clickable to keep the keyboard focus. */
  protected step(by: number): void {
    if (this.shown() + by in this.slides()) this.shown.update((shown) => shown + by);
  }
}
