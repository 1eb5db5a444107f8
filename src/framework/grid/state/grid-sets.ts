import { computed, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { injectTellSave, type SaveResult } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import { filterByText } from '@framework/values/texts';
import { DatatableService } from '../datatable-service';
import { FilterDialog, type FilterDialogData } from '../parts/filter-dialog';
import {
  DatatablePersonalFilter,
  type DatatablePersonalFilterList,
} from '../rules/personal-filter';
import { GridFilters, NEW_SET, type FilterSet } from './grid-filters';
import { GridSetup } from './grid-setup';

/** The server reported success, but its list of sets doesn't contain the change. */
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
  readonly #narrowedTo = signal('');

  readonly bckPersonalFilters = signal<DatatablePersonalFilterList>([]);
  readonly filteredPersonalFilters = computed(() =>
    filterByText(this.bckPersonalFilters(), this.#narrowedTo(), ({ name }) => name),
  );
  readonly searchText = signal('');
  readonly hideFiltersClear = signal(true);

  startPersonalFilters(sets: DatatablePersonalFilterList): void {
    this.bckPersonalFilters.set(sets);
    this.#narrowedTo.set('');
  }

  /** The typed text filters the list of sets. It also becomes the name of a set not saved yet. */
  filterPersonalFilters(text: string): void {
    this.searchText.set(text);
    this.#narrowedTo.set(text);
    this.#selected.update((set) => (set?.id ? set : { ...(set ?? NEW_SET), name: text }));
  }

  onFiltersSelect(set: DatatablePersonalFilter): void {
    this.#showName(set.name);
    this.#filters.clearActiveFilters(this.#filters.getPersonalFilter(set));
  }

  saveFilter(): void {
    const set = this.#selected();
    if (!set) return;
    const { saveFilterLabel, saveFilterMessage, newFilterLabel, inputLabel, inputRequiredLabel } =
      this.#labels();
    const send = (answer: string | 1) => this.#store(set, answer === 1 ? set.name : answer);
    if (set.id) this.#ask(saveFilterLabel, { message: `${saveFilterMessage} ${set.name}`, send });
    else {
      const field = { inputLabel, required: true, requiredMessage: inputRequiredLabel };
      this.#ask(newFilterLabel, { ...field, name: set.name, send });
    }
  }

  removeFilter(): void {
    const set = this.#selected();
    if (!set?.id) return;
    const { removeFilterLabel, removeFilterMessage } = this.#labels();
    const message = `${removeFilterMessage} ${set.name}`;
    this.#ask(removeFilterLabel, { message, send: () => this.#remove(set) });
  }

  /** Clears all filters, but keeps the selected set, now without chips. */
  clearFilter(load = true): void {
    this.#narrowedTo.set('');
    this.#filters.clearActiveFilters({ ...(this.#selected() ?? NEW_SET), columns: [] }, load);
  }

  clearSelectedFilter(): void {
    this.searchText.set('');
    this.#narrowedTo.set('');
    this.hideFiltersClear.set(true);
    this.#filters.clearActiveFilters();
  }

  async #store({ id }: FilterSet, name: string): Promise<boolean> {
    const rules = this.#filters.toWire(this.#filters.chips());
    const known = this.bckPersonalFilters().map((set) => set.id);
    const toStore = new DatatablePersonalFilter(id, name, rules);
    const isAnswered = await this.#write(
      this.#service.setPersonalFilter(toStore, this.#labels().gridName),
    );

    // Finds the stored set. Names may repeat, and another device may have added sets too.
    const sets = this.bckPersonalFilters();
    const added = sets.filter((set) => !known.includes(set.id)).reverse();
    const namesake = added.find((set) => set.name === name);
    const stored = id
      ? isAnswered && sets.find((set) => set.id === id)
      : (namesake ?? (isAnswered && added[0]));
    if (!stored) return this.#deny(isAnswered);
    this.#selected.update((now) => ({ ...(now ?? NEW_SET), id: stored.id, name }));
    this.#showName(name);
    return this.#confirm();
  }

  async #remove({ id }: FilterSet): Promise<boolean> {
    const isAnswered = await this.#write(
      this.#service.delPersonalFilter(id, this.#labels().gridName),
    );
    if (this.bckPersonalFilters().some((set) => set.id === id)) return this.#deny(isAnswered);
    this.clearSelectedFilter();
    return this.#confirm();
  }

  #showName(name: string): void {
    this.searchText.set(name);
    this.hideFiltersClear.set(false);
  }

  #confirm(): true {
    this.#http.handleSuccessMessage(this.#labels().successMessage);
    return true;
  }

  /**
   * Call this if the new list of sets doesn't contain the change. Informs the user only if the
   * server reported success: after a failure, they have already seen a message.
   */
  #deny(isAnswered: boolean): false {
    if (isAnswered) this.#tell(UNCONFIRMED);
    return false;
  }

  /** Sends a change and updates the list. If the reply was lost, the change may still be stored. */
  async #write(request: Observable<DatatablePersonalFilterList>): Promise<boolean> {
    const answer = await firstValueFrom(request, { defaultValue: undefined });
    const { gridName } = this.#labels();
    const known = this.bckPersonalFilters();
    const readAgain = () => firstValueFrom(this.#service.getPersonalFilters(gridName, known));
    this.startPersonalFilters(answer ?? (await readAgain()));
    return !!answer;
  }

  /** The dialog stays open, with the typed name, until `send` has succeeded. */
  #ask(verb: string, content: Partial<FilterDialogData>): void {
    const { filterLabel, cancelLabel: cancel, confirmLabel: confirm } = this.#labels();
    const data: FilterDialogData = { title: `${verb} ${filterLabel}`, cancel, confirm, ...content };
    const autoFocus = content.inputLabel ? 'input' : 'first-tabbable';
    this.#dialog.open(FilterDialog, { data, autoFocus, minWidth: '30%' });
  }
}
