import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { UserSession } from '@core/user-session';
import { DatatableService } from '../datatable-service';
import { DatatablePreferences } from '../rules/preferences';
import { GridColumns } from './grid-columns';

/** Reads and stores how the user left the grid: its page, row density, columns and sorts. */
@Injectable()
export class GridPreferences {
  readonly #service = inject(DatatableService);
  readonly #columns = inject(GridColumns);
  readonly #userSession = inject(UserSession).current;
  #isSaving = false;
  #hasUnsaved = false;

  readonly preferences = signal(new DatatablePreferences());

  async read(gridName: string): Promise<DatatablePreferences> {
    const stored = await firstValueFrom(this.#service.getPreferences(gridName));
    this.preferences.set(stored.with({ name: stored.name || gridName }));
    return this.preferences();
  }

  change(changes: Partial<DatatablePreferences>): void {
    this.preferences.update((preferences) => preferences.with(changes));
  }

  updatePreferences(): void {
    if (!this.#service.hasPreferences() || this.preferences().failed) return;
    this.#hasUnsaved = true;
    if (!this.#isSaving) void this.#save();
  }

  /** Saves one after another: each save needs the ids from the last, and must not be overtaken. */
  async #save(): Promise<void> {
    const session = this.#userSession();
    this.#isSaving = true;
    while (this.#hasUnsaved && session === this.#userSession()) {
      this.#hasUnsaved = false;
      this.change({ columns: this.#columns.toStored() });
      const { id, columns } = await firstValueFrom(
        this.#service.setPreferences(this.preferences()),
      );
      if (id) this.change({ id });
      this.#columns.takeIds(columns);
    }
    this.#isSaving = false;
  }
}
