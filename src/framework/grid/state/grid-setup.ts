import { computed, Injectable, signal } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import {
  completeInterface,
  completeTable,
  type DatatableAction,
  type DatatableDetailConfig,
  type DatatableFooterConfig,
  type DatatableInterfaceConfig,
  type DatatableRow,
  type DatatableSettingsConfig,
  type DatatableTableConfig,
} from '../rules/grid-config';
import { GRID_LABELS } from '../rules/grid-labels';

export interface GivenSetup {
  tableConfig?: DatatableTableConfig;
  detailConfig?: DatatableDetailConfig;
  interfaceConfig?: DatatableInterfaceConfig;
  settingsConfig?: DatatableSettingsConfig;
  footerConfig?: DatatableFooterConfig;
  globalActionsConfig?: DatatableAction<DatatableRow[]>[];
  rowActionsConfig?: DatatableAction[];
  /** A signal, so that each load gets the current rows. */
  localData?: () => readonly DatatableRow[] | undefined;
}

/**
 * The grid's inputs as they were at its start, completed with the defaults. Only `localData` stays
 * current.
 */
@Injectable()
export class GridSetup {
  readonly #labels = ownTexts(GRID_LABELS);
  readonly #given = signal<GivenSetup>({});

  readonly globalActionsConfig = computed(() => this.#given().globalActionsConfig);
  readonly rowActionsConfig = computed(() => this.#given().rowActionsConfig ?? []);
  readonly detailConfig = computed(() => this.#given().detailConfig ?? {});
  readonly localData = computed(() => this.#given().localData?.());
  readonly tableConfig = computed(() =>
    completeTable(this.#given().tableConfig, this.globalActionsConfig(), this.#labels()),
  );
  readonly interfaceConfig = computed(() => ({
    ...completeInterface(this.#given().interfaceConfig, this.#labels()),
    ...(this.localData() && { localFiltering: true }),
  }));
  readonly settingsConfig = computed(() => ({
    ...this.#labels().settings,
    ...this.#given().settingsConfig,
  }));
  readonly footerConfig = computed(() => ({
    ...this.#labels().footer,
    ...this.#given().footerConfig,
  }));

  setDefaultValues(given: GivenSetup): void {
    this.#given.set(given);
  }
}
