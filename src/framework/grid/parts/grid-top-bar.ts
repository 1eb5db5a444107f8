import { Component, computed, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule, type MatMenuTrigger } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import { offeredActions, type DatatableAction, type DatatableRow } from '../rules/grid-config';
import { GridFilters } from '../state/grid-filters';
import { GridPreferences } from '../state/grid-preferences';
import { GridSelection } from '../state/grid-selection';
import { GridSetup } from '../state/grid-setup';
import { GridState } from '../state/grid-state';

@Component({
  selector: 'kel-grid-top-bar',
  imports: [MatButtonModule, MatIcon, MatMenuModule, TourStep],
  templateUrl: './grid-top-bar.html',
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      min-height: 56px;
      padding: var(--kel-space-2) var(--kel-space-3) var(--kel-space-2) var(--kel-space-2);

      // Keeps a phone's buttons on one line even when the first filter adds an icon. A second line would
      // push the table down.
      @media (max-width: 599px) {
        --mat-button-text-horizontal-padding: 4px;
        --mat-button-text-with-icon-horizontal-padding: 4px;
        --mat-button-text-icon-spacing: 4px;
      }
    }

    .filters {
      margin-left: auto;

      &:not(.active) {
        --mat-button-text-label-text-color: var(--mat-sys-on-surface-variant);
      }
    }
  `,
})
export class GridTopBar {
  protected readonly state = inject(GridState);
  protected readonly setup = inject(GridSetup);
  protected readonly labels = this.setup.interfaceConfig;
  protected readonly activeFilters = inject(GridFilters).activeFilters;
  readonly #preferences = inject(GridPreferences).preferences;
  readonly #selectedRows = inject(GridSelection).selectedRows;

  protected readonly settingsName = ownTexts({ pt: 'Definições da lista', en: 'List settings' });
  /** The menu's entry for the density that isn't in use. */
  protected readonly setting = computed(() => {
    const { lowDensityLabel, highDensityLabel } = this.setup.settingsConfig();
    return this.#preferences().density === -1
      ? { density: 1, label: highDensityLabel }
      : { density: -1, label: lowDensityLabel };
  });

  /** A method, not a `computed`: an action's `displayFunc` may read values that aren't signals. */
  protected displayedActions() {
    return offeredActions(this.setup.globalActionsConfig(), this.#selectedRows());
  }

  /** Closes the menu first, so that the action's dialog returns the focus to the menu's button. */
  protected run(action: DatatableAction<DatatableRow[]>, menu: MatMenuTrigger): void {
    menu.closeMenu();
    action.eventFunc(action, this.#selectedRows());
  }
}
