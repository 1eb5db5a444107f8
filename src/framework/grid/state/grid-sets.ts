import { computed, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { holdSessionWhile } from '@core/auth/session-hold';
import { HttpApiService } from '@core/http/http-api-service';
import { injectTellSave, type SaveResult } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import { Latest } from '@core/latest';
import { filterByText } from '@framework/values/texts';
import { DatatableService } from '../datatable-service';
import { FilterDialog, type FilterDialogData } from '../parts/filter-dialog';
import {
  DatatablePersonalFilter,
  type DatatablePersonalFilterList,
} from '../rules/personal-filter';
import { GridFilters, NEW_SET } from './grid-filters';
import { GridSetup } from './grid-setup';

/** The reply was good, but its list does not show the change. */
const UNCONFIRMED: SaveResult = { status: 0, text: '', unconfirmed: true };

/** The user's saved filter sets of one grid: finding, applying, saving and removing them. */
@Injectable()
export class GridSets {
  readonly #service = inject(DatatableService);
  readonly #http = inject(HttpApiService);
  readonly #filters = inject(GridFilters);
  readonly #labels = inject(GridSetup).interfaceConfig;
  readonly #dialog = injectDialog();
  readonly #tell = injectTellSave();
  readonly #selected = this.#filters.selectedPersonalFilter;
  /** A reply leaves the drawer alone once the user has gone on to another set. */
  readonly #selection = new Latest();
  readonly #narrowedTo = signal('');

  readonly bckPersonalFilters = signal<DatatablePersonalFilterList>([]);
  readonly filteredPersonalFilters = computed(() =>
    filterByText(this.bckPersonalFilters(), this.#narrowedTo(), ({ name }) => name),
  );
  readonly searchText = signal('');
  readonly hideFiltersClear = signal(true);
  /** A set is being saved or removed. */
  readonly busy = signal(false);

  constructor() {
    holdSessionWhile(this.busy);
  }

  startPersonalFilters(sets: DatatablePersonalFilterList): void {
    this.bckPersonalFilters.set(sets);
    this.#narrowedTo.set('');
  }

  /** What is typed narrows the offer, and names the set while that is unsaved. */
  filterPersonalFilters(text: string): void {
    this.searchText.set(text);
    this.#narrowedTo.set(text);
    this.#selected.update((set) => (set?.id ? set : { ...(set ?? NEW_SET), name: text }));
  }

  onFiltersSelect(set: DatatablePersonalFilter): void {
    this.#selection.drop();
    this.#showName(set.name);
    this.#filters.clearActiveFilters(this.#filters.getPersonalFilter(set));
  }

  async saveFilter(): Promise<void> {
    const set = this.#selected();
    if (!set || this.busy()) return;
    const labels = this.#labels();
    const answer = await (set.id
      ? this.#ask(labels.saveFilterLabel, { message: `${labels.saveFilterMessage} ${set.name}` })
      : this.#ask(labels.newFilterLabel, {
          inputLabel: labels.inputLabel,
          required: true,
          requiredMessage: labels.inputRequiredLabel,
          name: set.name,
        }));
    if (!answer) return;

    const name = answer === 1 ? set.name : answer;
    const rules = this.#filters.toWire(this.#filters.chips());
    const known = this.bckPersonalFilters().map(({ id }) => id);
    const isStillSelected = this.#selection.begin();
    this.#selected.update((now) => now && { ...now, name });
    const toStore = new DatatablePersonalFilter(set.id, name, rules);
    const sets = await this.#write(this.#service.setPersonalFilter(toStore, labels.gridName));
    if (!sets) return;

    // Names may repeat, and another device may have added sets too.
    const added = sets.filter(({ id }) => !known.includes(id)).reverse();
    const stored = set.id
      ? sets.find(({ id }) => id === set.id)
      : (added.find((one) => one.name === name) ?? added[0]);
    if (!stored) return this.#tell(UNCONFIRMED);
    this.#confirm(sets);
    if (!isStillSelected()) return;
    this.#selected.update((now) => ({ ...(now ?? NEW_SET), id: stored.id, name }));
    this.#showName(name);
  }

  async removeFilter(): Promise<void> {
    const set = this.#selected();
    if (!set?.id || this.busy()) return;
    const { removeFilterLabel, removeFilterMessage, gridName } = this.#labels();
    const message = `${removeFilterMessage} ${set.name}`;
    if (!(await this.#ask(removeFilterLabel, { message }))) return;
    const sets = await this.#write(this.#service.delPersonalFilter(set.id, gridName));
    if (!sets) return;
    if (sets.some(({ id }) => id === set.id)) return this.#tell(UNCONFIRMED);
    this.#confirm(sets);
    if (this.#selected()?.id === set.id) this.clearSelectedFilter();
  }

  /** The set stays, without its chips. */
  clearFilter(): void {
    this.#narrowedTo.set('');
    this.#filters.clearActiveFilters({ ...(this.#selected() ?? NEW_SET), columns: [] });
  }

  clearSelectedFilter(): void {
    this.#selection.drop();
    this.searchText.set('');
    this.#narrowedTo.set('');
    this.hideFiltersClear.set(true);
    this.#filters.clearActiveFilters();
  }

  #showName(name: string): void {
    this.searchText.set(name);
    this.hideFiltersClear.set(false);
  }

  #confirm(sets: DatatablePersonalFilterList): void {
    this.startPersonalFilters(sets);
    this.#http.handleSuccessMessage(this.#labels().successMessage);
  }

  async #write(request: Observable<DatatablePersonalFilterList>) {
    this.busy.set(true);
    const sets = await firstValueFrom(request, { defaultValue: undefined });
    // Without an answer it may have been stored all the same.
    if (!sets) await this.#readAgain();
    this.busy.set(false);
    return sets;
  }

  async #readAgain(): Promise<void> {
    const known = this.bckPersonalFilters();
    const read = this.#service.getPersonalFilters(this.#labels().gridName, known);
    this.bckPersonalFilters.set(await firstValueFrom(read));
  }

  #ask(verb: string, content: Partial<FilterDialogData>) {
    const { filterLabel, cancelLabel: cancel, confirmLabel: confirm } = this.#labels();
    const data: FilterDialogData = { title: `${verb} ${filterLabel}`, cancel, confirm, ...content };
    const dialog = this.#dialog.open<FilterDialog, string | 1>(FilterDialog, {
      data,
      minWidth: '30%',
    });
    return firstValueFrom(dialog.afterClosed(), { defaultValue: undefined });
  }
}
