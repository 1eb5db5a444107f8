import { CdkDrag, CdkDropList } from '@angular/cdk/drag-drop';
import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  DOCUMENT,
  inject,
  input,
  signal,
  untracked,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatIcon } from '@angular/material/icon';
import { MatProgressBar } from '@angular/material/progress-bar';
import { ownTexts } from '@core/config/own-texts';
import { TryAgain } from '@framework/screens/try-again';
import { columnTrack } from '../rules/column-layout';
import { rowWindow } from '../rules/row-window';
import { GridColumns } from '../state/grid-columns';
import { GridPreferences } from '../state/grid-preferences';
import { GridSelection } from '../state/grid-selection';
import { GridSetup } from '../state/grid-setup';
import { GridState } from '../state/grid-state';
import { ColumnHeader } from './column-header';
import { cssSize } from './css-size';
import { GridBody, type LeadingColumn } from './grid-body';
import { keepFocus } from './keep-focus';

const BODY_ROWS = 10;
const LOW_ROW_REM = 2.387;
const HIGH_ROW_REM = 3.287;

/**
 * The table in its scrolling frame. Of a long page without details, only the rows in or near the
 * view are rendered. Padding replaces the others, so that CSS alone keeps header, frozen columns
 * and summary in view.
 */
@Component({
  selector: 'kel-grid-table',
  imports: [
    CdkDrag,
    CdkDropList,
    ColumnHeader,
    GridBody,
    MatIcon,
    MatProgressBar,
    NgTemplateOutlet,
    TryAgain,
  ],
  templateUrl: './grid-table.html',
  styleUrl: './grid-table.scss',
  host: {
    '[class.low-density]': 'isLowDensity()',
    '[style]': 'sizes()',
    '(window:resize)': 'onScroll()',
  },
})
export class GridTableView {
  readonly #setup = inject(GridSetup);
  readonly #preferences = inject(GridPreferences).preferences;
  readonly #document = inject(DOCUMENT);
  protected readonly state = inject(GridState);
  protected readonly columns = inject(GridColumns);
  protected readonly selection = inject(GridSelection);
  protected readonly table = this.#setup.tableConfig;

  readonly label = input('');

  private readonly frame = viewChild.required<ElementRef<HTMLElement>>('frame');
  readonly #rem = parseFloat(getComputedStyle(this.#document.documentElement).fontSize) || 16;
  readonly #scrollTop = signal(0);
  readonly #viewHeight = signal(0);

  protected readonly texts = ownTexts({
    pt: {
      name: 'Lista',
      select: 'Seleção',
      actions: 'Ações',
      detail: 'Detalhe',
      all: 'Selecionar todas as linhas',
      total: 'Totais',
      loading: 'A carregar',
      failed: 'Não foi possível carregar a lista.',
      count: (rows: number) => (rows === 1 ? '1 linha' : `${rows} linhas`),
    },
    en: {
      name: 'List',
      select: 'Selection',
      actions: 'Actions',
      detail: 'Detail',
      all: 'Select all rows',
      total: 'Totals',
      loading: 'Loading',
      failed: "The list couldn't be loaded.",
      count: (rows) => (rows === 1 ? '1 row' : `${rows} rows`),
    },
  });
  protected readonly name = computed(() => this.label() || this.texts().name);
  protected readonly isLowDensity = computed(() => this.#preferences().density === -1);
  protected readonly rowHeight = computed(
    () => this.table().rowHeight ?? (this.isLowDensity() ? LOW_ROW_REM : HIGH_ROW_REM) * this.#rem,
  );
  /** The frozen columns. */
  protected readonly leading = computed(() => {
    const wanted = [
      ['select', 40, this.table().selectionType === 'checkbox'],
      ['actions', 60, this.#setup.rowActionsConfig().length > 0],
      ['detail', 60, !!this.#setup.detailConfig().template],
    ] as const;
    let left = 0;
    return wanted
      .filter(([, , isThere]) => isThere)
      .map(([kind, width]): LeadingColumn => ({ kind, width, left: (left += width) - width }));
  });
  protected readonly sizes = computed(() => {
    const { columnMode, scrollbarH, summaryRow, ...table } = this.table();
    const frozen = this.leading().reduce((sum, { width }) => sum + width, 0);
    const tracks = this.columns
      .activeColumns()
      .map((column) => columnTrack(column, columnMode, this.columns.widths()[column.prop]));
    const all = [...this.leading().map(({ width }) => `${width}px`), ...tracks.map((t) => t.track)];
    return {
      width: cssSize(table.width),
      height: cssSize(table.height),
      '--tracks': all.join(' '),
      '--frozen': `${frozen}px`,
      '--least-width': `${tracks.reduce((sum, { least }) => sum + least, frozen)}px`,
      '--sideways': scrollbarH ? 'auto' : 'hidden',
      '--header-height': cssSize(table.headerHeight),
      '--summary-height': cssSize(table.summaryHeight),
      '--row-height': `${this.rowHeight()}px`,
      '--body-rows': BODY_ROWS + Number(summaryRow),
    };
  });
  /**
   * How the frame gets its height. For a short page it's only a minimum: with a fixed height, a
   * horizontal scroll bar would make the frame scroll vertically too.
   */
  protected readonly fit = computed(() => {
    if (cssSize(this.table().height)) return 'given';
    return this.state.pageRows().length > BODY_ROWS ? 'long' : 'short';
  });
  /** The rows to render: all of the page if the grid has details, whose heights differ. */
  protected readonly window = computed(
    () => {
      const count = this.state.pageRows().length;
      if (this.#setup.detailConfig().template) return { start: 0, end: count };
      const height = Math.max(this.#viewHeight(), BODY_ROWS * this.rowHeight());
      return rowWindow(count, this.rowHeight(), this.#scrollTop(), height);
    },
    { equal: (a, b) => a.start === b.start && a.end === b.end },
  );
  protected readonly coverage = computed(() => this.selection.coverage(this.state.pageRows()));
  protected readonly summaryAt = computed(
    () => this.table().summaryRow && this.table().summaryPosition,
  );
  protected readonly headRows = computed(() => (this.summaryAt() === 'top' ? 2 : 1));
  protected readonly rowCount = computed(
    () => this.state.pageRows().length + (this.summaryAt() ? 2 : 1),
  );

  constructor() {
    this.state.rowsReplaced.pipe(takeUntilDestroyed()).subscribe(() => {
      // Only if scrolled: setting `scrollTop` forces the browser to lay out the page.
      if (this.#scrollTop()) this.frame().nativeElement.scrollTop = 0;
      this.#scrollTop.set(0);
    });
    keepFocus(
      () => [this.state.pageRows(), this.window(), this.columns.activeColumns()],
      (lost) => this.#neighbourOf(lost),
    );
    // With endless scrolling, loads more pages until the frame is full: else it couldn't scroll.
    afterRenderEffect(() => {
      if (!this.table().scrollbarV || this.state.currentState() === 'loading') return;
      this.state.rows();
      untracked(() => this.onScroll());
    });
  }

  protected onScroll(): void {
    const { scrollTop, scrollHeight, clientHeight } = this.frame().nativeElement;
    this.#scrollTop.set(scrollTop);
    this.#viewHeight.set(clientHeight);
    const isNearEnd = scrollHeight - scrollTop - clientHeight < 3 * this.rowHeight();
    if (this.table().scrollbarV && clientHeight && isNearEnd) this.state.loadMore();
  }

  /**
   * The element that gets the focus if the focused one is gone or disabled: on a short page, the
   * same control in the last row; otherwise, the frame.
   */
  #neighbourOf({ dataset: { control } }: HTMLElement): HTMLElement {
    const frame = this.frame().nativeElement;
    const twins = frame.querySelectorAll<HTMLElement>(`[data-control="${control}"]`);
    return (this.fit() === 'short' && [...twins].at(-1)) || frame;
  }
}
