import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { TourStep } from '@core/tour/tour-step';
import { UnsavedForms } from '@core/unsaved-forms';
import { fieldOf } from '@framework/values/field-of';
import type { PageMode } from '@framework/screens/bases/page-base';
import { asText } from '@framework/values/texts';

/** Moves a tab between reading and editing, and marks a record that waits for approval. */
@Component({
  selector: 'view-mode-switch',
  imports: [MatSlideToggle, TourStep],
  template: `
    <mat-slide-toggle
      [checked]="checked()"
      [tourStep]="joyRideStep()"
      (change)="flip($event.source)"
      (next)="enableEditMode()"
      (prev)="disableEditMode()"
    >
      <span class="label">{{ label() }}</span>
    </mat-slide-toggle>
    @if (temAlteracoes()) {
      <span class="wfm-status pending">{{ badgeLabel() }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--kel-space-1) var(--kel-space-4);
      padding-block: var(--kel-space-1);
      min-height: 56px;
    }

    .label {
      margin-left: var(--kel-space-1);
    }
  `,
})
export class ViewModeSwitch {
  /** The mode to start in. */
  readonly val = input<string>();
  readonly label = input('', { transform: asText });
  readonly badgeLabel = input('', { transform: asText });
  /** The record whose `monitorField` is filled while a change is pending. */
  readonly monitor = input<unknown>();
  readonly monitorField = input<string>();
  /** A further condition for the badge that marks a pending change. */
  readonly monitorFunction = input<unknown>(true);
  readonly joyRideStep = input('switch');
  readonly onViewModeChange = output<PageMode>();

  readonly viewMode = linkedSignal<PageMode>(() => (this.val() === 'I' ? 'I' : 'V'));
  readonly viewEdit = computed(() => this.viewMode() === 'I');

  readonly #unsaved = inject(UnsavedForms);

  checked(): boolean {
    return this.viewEdit();
  }

  viewModeChange(): void {
    this.viewMode.set(this.viewEdit() ? 'V' : 'I');
    this.onViewModeChange.emit(this.viewMode());
  }

  /** Asks before typed text is lost. Until the answer, the toggle stays as it was. */
  protected async flip(toggle: MatSlideToggle): Promise<void> {
    toggle.checked = this.viewEdit();
    if (!this.viewEdit()) this.enableEditMode();
    else if (!this.#unsaved.isAny() || (await this.#unsaved.mayLeave())) this.disableEditMode();
    // After two quick clicks the template sees no change, and so doesn't correct the toggle.
    toggle.checked = this.viewEdit();
  }

  enableEditMode(): void {
    if (!this.viewEdit()) this.viewModeChange();
  }

  disableEditMode(): void {
    if (this.viewEdit()) this.viewModeChange();
  }

  temAlteracoes(): boolean {
    const isPending = !!fieldOf(this.monitor(), this.monitorField());
    return !this.viewEdit() && isPending && !!this.monitorFunction();
  }
}
