import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  linkedSignal,
  viewChild,
  viewChildren,
  type ElementRef,
} from '@angular/core';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatMenuModule } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { RepeatedPresses } from '@core/presses';
import { TourStep } from '@core/tour/tour-step';
import { filterByText } from '@framework/values/texts';
import { DatatableService } from '../datatable-service';
import type { DatatableFilterColumn } from '../rules/filter-column';
import type { GridColumn } from '../rules/grid-config';
import type { DatatablePersonalFilter } from '../rules/personal-filter';
import { GridColumns } from '../state/grid-columns';
import { GridFilters } from '../state/grid-filters';
import { GridSets } from '../state/grid-sets';
import { GridSetup } from '../state/grid-setup';
import { GridState } from '../state/grid-state';
import { FilterField } from './filter-field';
import { keepFocus } from './keep-focus';

/** The drawer above the table: the column search, the saved filter sets and the filters' chips. */
@Component({
  selector: 'kel-grid-drawer',
  imports: [
    FilterField,
    MatAutocompleteModule,
    MatIcon,
    MatIconButton,
    MatInputModule,
    MatMenuModule,
    TourStep,
  ],
  templateUrl: './grid-drawer.html',
  styleUrl: './grid-drawer.scss',
  host: { '[class.open]': 'state.drawerOpen()', '[attr.inert]': 'state.drawerOpen() ? null : ""' },
})
export class GridDrawer {
  protected readonly state = inject(GridState);
  protected readonly columns = inject(GridColumns);
  protected readonly filters = inject(GridFilters);
  protected readonly sets = inject(GridSets);
  protected readonly labels = inject(GridSetup).interfaceConfig;
  protected readonly names = ownTexts({
    pt: { clear: 'Limpar', more: 'Mais', visibility: 'Visibilidade', remove: 'Remover' },
    en: { clear: 'Close', more: 'More', visibility: 'Visibility', remove: 'Remove' },
  });
  protected readonly noPrefs = !inject(DatatableService).hasPreferences();

  readonly #injector = inject(Injector);
  readonly #presses = inject(RepeatedPresses);
  private readonly columnBox = viewChild.required<ElementRef<HTMLInputElement>>('columnBox');
  private readonly setBox = viewChild<ElementRef<HTMLInputElement>>('setBox');
  private readonly lists = viewChildren(MatAutocompleteTrigger);
  private readonly chipElements = viewChildren<ElementRef<HTMLElement>>('chipElement');
  /** The index of the chip that was just removed. */
  #gap?: number;

  protected readonly columnSearch = linkedSignal({
    source: this.filters.clearings,
    computation: () => '',
  });
  protected readonly offeredColumns = computed(() =>
    filterByText(this.columns.columnsConfig(), this.columnSearch(), ({ name }) => name),
  );
  protected readonly isSaved = computed(() => !!this.filters.selectedPersonalFilter()?.id);
  protected readonly hasChips = computed(() => this.filters.chips().length > 0);
  protected readonly setMenu = computed(() => {
    const { saveFilterLabel, newFilterLabel, removeFilterLabel, clearFilterLabel } = this.labels();
    const saved = this.isSaved();
    return [
      {
        step: 'datatable-template-add',
        label: saved ? saveFilterLabel : newFilterLabel,
        enabled: this.hasChips(),
        run: () => this.sets.saveFilter(),
      },
      {
        step: 'datatable-template-remove',
        label: removeFilterLabel,
        enabled: saved,
        run: () => this.sets.removeFilter(),
      },
      {
        step: 'datatable-template-clear',
        label: clearFilterLabel,
        enabled: saved,
        run: () => this.sets.clearFilter(),
      },
    ];
  });

  protected readonly nothing = () => '';
  protected readonly nameOf = (set?: DatatablePersonalFilter) => set?.name ?? '';

  constructor() {
    keepFocus(this.filters.selectedPersonalFilter, () => this.#neighbour());
  }

  protected getVisibilityIcon(prop: string): string {
    return this.columns.isShown(prop) ? 'visibility' : 'visibility_off';
  }

  protected filterColumns(text: string): void {
    this.columnSearch.set(text);
  }

  /** Adds a chip and focuses it. If the search field kept the focus, its list would open again. */
  protected attach(column: GridColumn | undefined): void {
    if (!column) return;
    this.filters.attachFilter(column);
    this.filterColumns('');
    const focusChip = () => {
      const chip = this.chipElements().at(-1)?.nativeElement;
      const field = ':is(input, mat-select):not(:disabled, [aria-disabled=true])';
      (chip?.querySelector<HTMLElement>(field) ?? chip?.querySelector('button'))?.focus();
    };
    afterNextRender(focusChip, { injector: this.#injector });
  }

  protected detach(chip: DatatableFilterColumn, place: number): void {
    this.#gap = place;
    this.#presses.swallowRest();
    this.filters.detachFilter(chip);
  }

  protected applyFirstSet(): void {
    const [first] = this.sets.filteredPersonalFilters();
    if (first) this.sets.onFiltersSelect(first);
  }

  #neighbour(): HTMLElement | null | undefined {
    const [chips, gap] = [this.chipElements(), this.#gap];
    this.#gap = undefined;
    if (gap === undefined) return this.#focusSearch(this.setBox());
    const chip = (chips[gap] ?? chips.at(-1))?.nativeElement;
    return chip?.querySelector<HTMLElement>('.remove') ?? this.#focusSearch(this.columnBox());
  }

  /** Focuses a search field without opening its list, which would cover the rows. */
  #focusSearch(box: ElementRef<HTMLInputElement> | undefined): null {
    const enable = (on: boolean) =>
      this.lists().forEach((list) => (list.autocompleteDisabled = !on));
    enable(false);
    box?.nativeElement.focus({ preventScroll: true });
    enable(true);
    return null;
  }
}
