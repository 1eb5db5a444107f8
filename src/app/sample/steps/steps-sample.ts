import { Component, signal, viewChild, type TemplateRef } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { injectDialog } from '@core/inject-dialog';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { KelNgUiCardresume } from '@framework/fields/resume-card/resume-card';
import { KelNgUiStepperDialog } from '@framework/fields/stepper/steps-dialog';
import { StepperDialog } from '@framework/fields/stepper/stepper-form-dialog';
import { KelNgUiTabs, type TabEntryList } from '@framework/fields/tabs/tabs';
import { ViewBase } from '@framework/screens/bases/view-base';
import { DaysForm } from './days-form';
import { TripForm, type Trip } from './trip-form';

/** Shows tabs, the resume card and each kind of stepper. Saved data stays in this page. */
@Component({
  selector: 'steps-sample',
  imports: [DaysForm, KelNgUiCardresume, KelNgUiPreloader, KelNgUiTabs, MatButton, TripForm],
  templateUrl: './steps-sample.html',
  styles: `
    .actions {
      margin: var(--kel-space-2) 0;
    }

    kel-ng-ui-cardresume {
      max-width: 320px;
      margin-top: var(--kel-card-gap);
    }
  `,
})
export class StepsSample extends ViewBase {
  readonly #dialog = injectDialog();
  private readonly tripTab = viewChild.required<TemplateRef<unknown>>('tripTab');
  private readonly summaryTab = viewChild.required<TemplateRef<unknown>>('summaryTab');

  protected readonly tabs = signal<TabEntryList>([]);
  protected readonly trips = signal<Trip[]>([]);
  protected readonly store = {
    set: async (trip: Trip) => {
      this.trips.update((trips) => [...trips, trip]);
      return { status: 1, message: [this.labelText('saved')] };
    },
    update: async () => ({ status: 1, message: this.labelText('saved') }),
  };

  constructor() {
    super();
    this.viewName.set('AmostraPassos');
  }

  override setConfigurations(): void {
    const templates = { tab1: this.tripTab(), tab2: this.summaryTab() };
    this.tabs.set(
      Object.entries(templates).map(([name, template]) => ({
        name,
        template,
        label: this.getLabel(name),
        visible: this.isVisible(name),
      })),
    );
    super.setConfigurations();
  }

  showTrip(): void {
    this.tabIndex.set(0);
  }

  protected openTrip(template: TemplateRef<unknown>): void {
    this.#dialog.open(KelNgUiStepperDialog, { width: '560px', data: { template, mode: 'insert' } });
  }

  protected openDays(template: TemplateRef<unknown>): void {
    const data = { template, mode: 'ADD', viewName: this.viewName() };
    this.#dialog.open(StepperDialog, { width: '560px', data });
  }
}
