import { Component, computed, viewChild } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatPseudoCheckbox } from '@angular/material/core';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { MatTooltip } from '@angular/material/tooltip';
import { ownTexts } from '@core/config/own-texts';
import { TryAgain } from '@framework/screens/try-again';
import { LoadState } from '@framework/screens/load-state';
import { FiltersDrawer } from '../planner/filters-drawer';
import { PeopleGrid, type GridRow } from '../planner/people-grid';
import { PeriodNav } from '../planner/period-nav';
import { HuxNgEventsBase } from './consult-base';
import { ConsultCellView } from './consult-cell-view';
import { consultCells } from './consult-cells';
import { getEventClass, getEventDesc } from './consult-codes';
import { ConsultFilters } from './consult-filters';
import { publicHolidaysIn } from './day-events';

/** The time events of a group of employees in one week, for phone and browser. */
@Component({
  selector: 'hux-ng-events-mobile',
  imports: [
    ConsultCellView,
    ConsultFilters,
    FiltersDrawer,
    LoadState,
    MatIcon,
    MatIconButton,
    MatMenuModule,
    MatPseudoCheckbox,
    MatTooltip,
    PeopleGrid,
    PeriodNav,
    TryAgain,
  ],
  templateUrl: './consult-week.html',
  styleUrl: './consult-week.scss',
})
export class ConsultWeek extends HuxNgEventsBase {
  private readonly drawer = viewChild(FiltersDrawer);

  protected readonly texts = ownTexts({
    pt: {
      grid: 'Eventos da semana',
      readFailed: 'Não foi possível carregar os eventos.',
      noFilters: 'Não foi possível abrir os filtros. Verifique a ligação e recarregue a página.',
    },
    en: {
      grid: 'Events for the week',
      readFailed: "The events couldn't be loaded.",
      noFilters: 'The filters could not be opened. Check the connection and reload the page.',
    },
  });

  protected readonly gridRows = computed((): GridRow[] => {
    const dayMaps = this.dayMaps();
    // After a failed read, rows without events would look as if nobody were away.
    if (this.unread() && !dayMaps.size) return [];
    return this.rows().map((key) => {
      const photoUrl = dayMaps.get(key)?.photoUrl;
      return { key, name: this.nameOf(key), photo: photoUrl && this.httpServer + photoUrl };
    });
  });

  protected readonly cellsOf = (key: string) => {
    const events = this.dayMaps().get(key);
    return events ? consultCells(events, this.week().dates, this.view()) : [];
  };

  protected readonly holidays = computed(() =>
    this.switchedOn().has('FER') ? publicHolidaysIn(this.noWorkDays()) : {},
  );

  protected readonly types = computed(() =>
    this.codes().map((code) => ({
      code,
      class: getEventClass(code),
      label: this.labelText(getEventDesc(code)),
      isOn: this.switchedOn().has(code),
    })),
  );

  protected readonly isEmpty = computed(() => !this.loading() && !this.rows().length);

  toggleFiltersDrawer(): void {
    this.drawer()?.toggle();
  }

  protected tick(event: Event, code: string): void {
    // The menu closes on any click that reaches it.
    event.stopPropagation();
    this.toggleType(code);
  }
}
