import { Component, input } from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import type { AddFunction } from './field-config';

/** The button beside a field's input. */
@Component({
  selector: 'kel-action-button',
  imports: [MatButton, MatIcon, MatIconButton, TourStep],
  template: `
    <span [tourStep]="step()" (next)="run()">
      @if (action().icon) {
        <button
          matIconButton
          type="button"
          [disabled]="!!action().disabled"
          [attr.aria-label]="action().label || texts().add"
          (click)="run()"
        >
          <mat-icon>{{ action().icon }}</mat-icon>
        </button>
      } @else {
        <button matButton type="button" [disabled]="!!action().disabled" (click)="run()">
          {{ action().label || '' }}
        </button>
      }
    </span>
  `,
  styles: `
    :host {
      --mat-icon-button-icon-color: var(--mat-sys-primary);

      flex: none;
      margin-top: var(--kel-space-2);
    }

    span {
      display: flex;
    }
  `,
})
export class ActionButton {
  readonly action = input.required<AddFunction>();
  readonly step = input.required<string>();

  protected readonly texts = ownTexts({ pt: { add: 'Adicionar' }, en: { add: 'Add' } });

  protected run(): void {
    this.action().event?.();
  }
}
