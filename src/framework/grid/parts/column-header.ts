import { LiveAnnouncer } from '@angular/cdk/a11y';
import { CdkDragHandle } from '@angular/cdk/drag-drop';
import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { allowedWidth, nextSorts } from '../rules/column-layout';
import type { GridColumn } from '../rules/grid-config';
import { GridColumns } from '../state/grid-columns';
import { GridFilters } from '../state/grid-filters';
import { GridSetup } from '../state/grid-setup';
import { GridState } from '../state/grid-state';
import { FilterField } from './filter-field';

const WIDTH_STEP = 40;

/** The header cell of a data column. Its menu moves and resizes the column without dragging. */
@Component({
  selector: 'th[kelColumnHeader]',
  imports: [CdkDragHandle, FilterField, MatIcon, MatMenuModule],
  templateUrl: './column-header.html',
  styleUrl: './column-header.scss',
  host: {
    scope: 'col',
    '[attr.aria-sort]': 'sort()?.name',
    // Otherwise a screen reader would read out the filter and the menu before each cell.
    '[attr.aria-label]': 'column().name',
    '(focusin)': 'reveal($event)',
  },
})
export class ColumnHeader {
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #announcer = inject(LiveAnnouncer);
  readonly #table = inject(GridSetup).tableConfig;
  readonly #columns = inject(GridColumns);
  readonly #state = inject(GridState);
  readonly #filters = inject(GridFilters);

  readonly column = input.required<GridColumn>();

  /** Where the column's left edge was when a resizing began. */
  #leftEdge?: number;
  readonly #place = computed(() => this.#columns.activeColumns().indexOf(this.column()));

  /** The column's rendered width when its menu opened. */
  protected readonly width = signal(0);
  protected readonly texts = ownTexts({
    pt: {
      menu: 'Opções da coluna',
      left: 'Mover para a esquerda',
      right: 'Mover para a direita',
      narrower: 'Estreitar',
      wider: 'Alargar',
      asc: 'ordem crescente',
      desc: 'ordem decrescente',
      unsorted: 'sem ordenação',
      place: (place: number, count: number) => `coluna ${place} de ${count}`,
    },
    en: {
      menu: 'Options for column',
      left: 'Move left',
      right: 'Move right',
      narrower: 'Narrower',
      wider: 'Wider',
      asc: 'ascending order',
      desc: 'descending order',
      unsorted: 'not sorted',
      place: (place, count) => `column ${place} of ${count}`,
    },
  });
  protected readonly entry = computed(() => this.#filters.getColumnFilter(this.column().prop));
  protected readonly sort = computed(() => {
    const order = this.#columns.orderOf(this.column().prop);
    if (!order) return undefined;
    return order === 'asc'
      ? { name: 'ascending', icon: 'arrow_upward' }
      : { name: 'descending', icon: 'arrow_downward' };
  });
  protected readonly movable = computed(() => this.#table().reorderable && this.column().draggable);
  protected readonly menuItems = computed(() => {
    const { left, right, narrower, wider } = this.texts();
    const move = (label: string, to: number) => ({
      label,
      enabled: to in this.#columns.activeColumns(),
      run: () => this.moveTo(to),
    });
    const resize = (label: string, width: number) => ({
      label,
      enabled: allowedWidth(this.column(), width) !== this.width(),
      run: () => this.#columns.resize(this.column(), width),
    });
    const [place, width] = [this.#place(), this.width()];
    return [
      ...(this.movable() ? [move(left, place - 1), move(right, place + 1)] : []),
      ...(this.column().resizeable
        ? [resize(narrower, width - WIDTH_STEP), resize(wider, width + WIDTH_STEP)]
        : []),
    ];
  });

  /** `place` is an index among the shown data columns. */
  moveTo(place: number): void {
    this.#state.onReorder(this.#place(), place);
    this.#announce(this.texts().place(place + 1, this.#columns.activeColumns().length));
  }

  protected sortNext(): void {
    const { prop } = this.column();
    this.#state.onSort(nextSorts(this.#columns.sortsConfig(), prop, this.#table().sortType));
    this.#announce(this.texts()[this.#columns.orderOf(prop) || 'unsorted']);
  }

  /** Browsers don't scroll to a focused control that the frozen columns hide only in part. */
  protected reveal({ target }: FocusEvent): void {
    const control = target as HTMLElement;
    if (!control.matches(':focus-visible')) return;
    control.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }

  protected measure(): void {
    this.width.set(this.#element.offsetWidth);
  }

  protected startResize(event: PointerEvent, grip: HTMLElement): void {
    event.preventDefault();
    grip.setPointerCapture(event.pointerId);
    this.#leftEdge = event.clientX - this.#element.offsetWidth;
  }

  protected followResize({ clientX }: PointerEvent): void {
    if (this.#leftEdge !== undefined) this.#columns.resize(this.column(), clientX - this.#leftEdge);
  }

  protected endResize(): void {
    this.#leftEdge = undefined;
  }

  #announce(news: string): void {
    void this.#announcer.announce(`${this.column().name}: ${news}`);
  }
}
