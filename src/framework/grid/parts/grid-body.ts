import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule, type MatMenuTrigger } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import { cellText } from '../rules/column-types';
import { offeredActions, type DatatableAction, type DatatableRow } from '../rules/grid-config';
import { GridColumns } from '../state/grid-columns';
import { GridSelection } from '../state/grid-selection';
import { GridSetup } from '../state/grid-setup';
import { GridState } from '../state/grid-state';

export interface LeadingColumn {
  kind: 'select' | 'actions' | 'detail';
  width: number;
  left: number;
}

interface Line {
  row: DatatableRow;
  /** The line's place within the page. `@for` tracks it, so the next page reuses the elements. */
  index: number;
}

/** The rendered rows, with their checkboxes, menus and details. */
@Component({
  selector: 'tbody[kelGridBody]',
  imports: [MatIcon, MatMenuModule, NgTemplateOutlet, TourStep],
  templateUrl: './grid-body.html',
  styleUrl: './grid-body.scss',
  host: {
    '[style.padding-top.px]': 'window().start * rowHeight()',
    '[style.padding-bottom.px]': '(rows().length - window().end) * rowHeight()',
  },
})
export class GridBody {
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #setup = inject(GridSetup);
  protected readonly state = inject(GridState);
  protected readonly rows = this.state.pageRows;
  protected readonly columns = inject(GridColumns).activeColumns;
  protected readonly selection = inject(GridSelection);
  protected readonly table = this.#setup.tableConfig;
  protected readonly detail = this.#setup.detailConfig;

  readonly leading = input.required<LeadingColumn[]>();
  readonly window = input.required<{ start: number; end: number }>();
  readonly rowHeight = input.required<number>();
  readonly headRows = input.required<number>();

  /** The line whose menu was opened last. All lines share one menu. */
  readonly #opened = signal<(Line & { trigger: MatMenuTrigger }) | undefined>(undefined);
  protected readonly focusedIndex = signal(0);
  protected readonly texts = ownTexts({
    pt: {
      row: 'linha',
      select: 'Selecionar a',
      actions: 'Ações da',
      detail: 'Detalhe da',
      toggle: 'Expandir/Recolher Linha',
    },
    en: {
      row: 'row',
      select: 'Select',
      actions: 'Actions for',
      detail: 'Details of',
      toggle: "Show or hide the row's details",
    },
  });

  protected readonly lines = computed(() => {
    const { start, end } = this.window();
    return this.rows()
      .slice(start, end)
      .map((row, offset) => {
        const index = start + offset;
        const cells = this.columns().map((column) => cellText(row[column.prop], column));
        return { row, index, cells, name: `${this.texts().row} ${index + 1}, ${cells[0] ?? ''}` };
      });
  });
  protected readonly selectsByClick = computed(() => this.table().selectionType !== 'checkbox');
  /** The one row that the Tab key stops at. The arrow keys lead to the others. */
  protected readonly tabStop = computed(() => {
    const { start, end } = this.window();
    return Math.min(Math.max(this.focusedIndex(), start), end - 1);
  });
  /**
   * The line whose actions the shared menu contains: the one whose menu was opened last. Until a
   * menu is opened, it's the first line, so that guided tours find its actions.
   */
  protected readonly menuLine = computed((): Line | undefined => this.#opened() ?? this.lines()[0]);

  protected actionsOf(row: DatatableRow): DatatableAction[] {
    return offeredActions(this.#setup.rowActionsConfig(), row);
  }

  protected noteMenu({ row, index }: Line, trigger: MatMenuTrigger): void {
    this.#opened.set({ row, index, trigger });
  }

  protected openMenu(): void {
    const trigger = this.#opened()?.trigger;
    if (trigger) trigger.openMenu();
    else this.#element.querySelector<HTMLElement>('[data-control=actions]')?.click();
  }

  protected closeMenu(): void {
    this.#opened()?.trigger.closeMenu();
  }

  /** The menu closes first, so that a dialog of the action gives the focus back to the row. */
  protected run(action: DatatableAction, row: DatatableRow): void {
    this.closeMenu();
    action.eventFunc(action, row);
  }

  protected getRowHeight(): number | undefined {
    const { rowHeight } = this.detail();
    return typeof rowHeight === 'function' ? rowHeight() : rowHeight;
  }

  protected pickByClick({ row }: Line, { target }: Event): void {
    const isOnControl = (target as Element).closest('a, button, label, input');
    if (this.selectsByClick() && !isOnControl) this.selection.toggle(row);
  }

  protected pickByKey({ row, index }: Line, event: KeyboardEvent): void {
    if (event.target !== event.currentTarget) return;
    const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    if (step) this.#element.querySelector<HTMLElement>(`[data-index="${index + step}"]`)?.focus();
    else if (event.key === 'Enter' || event.key === ' ') this.selection.toggle(row);
    else return;
    event.preventDefault();
  }
}
