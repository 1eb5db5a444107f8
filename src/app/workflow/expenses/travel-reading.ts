import { Component, input, output, signal, type OnInit } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { TravelDetail } from '@app/expenses/travels/detail/travel-detail';
import type { TravelRecord } from '@app/expenses/travels/travel-rows';
import type { SteppedRequestForm } from '@framework/fields/stepper/stepper-form-dialog';
import type { ViewConfig } from '@framework/view-config/view-config';

/**
 * Shows a travel, read-only, in the `StepperDialog` in which its owner edits it. That dialog gets
 * its title and close button from the form inside. So this acts as that form, with no steps and
 * nothing to save.
 */
@Component({
  selector: 'travel-reading',
  imports: [TravelDetail],
  template: '<app-viagens-detalhes-mobile [content]="travel()" />',
  // The travel's cards are white, so they need the page's background behind them.
  styles: `
    :host {
      display: block;
      padding: var(--kel-space-3);
      border-radius: var(--mat-sys-corner-medium);
      background: var(--mat-sys-background);
    }
  `,
})
export class TravelReading implements SteppedRequestForm, OnInit {
  readonly travel = input.required<TravelRecord>();
  /** The dialog's view, which has its title and button. */
  readonly viewConfig = input<ViewConfig>();
  readonly formChange = output<this>();

  readonly forms = signal([]);
  readonly form = signal(new FormGroup({}));

  ngOnInit(): void {
    this.formChange.emit(this);
  }

  isEditable(key: string): boolean {
    return key === 'Titulo' || key === 'botaoFechar';
  }

  getLabel(key: string): string {
    return this.viewConfig()?.view[key]?.label ?? '';
  }

  update(): void {}

  temAlteracoes(): boolean {
    return false;
  }

  submitting(): boolean {
    return false;
  }
}
