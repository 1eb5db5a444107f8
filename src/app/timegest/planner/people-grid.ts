import { LiveAnnouncer } from '@angular/cdk/a11y';
import { DragDropModule } from '@angular/cdk/drag-drop';
import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  afterRenderEffect,
  ApplicationRef,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
  type TemplateRef,
} from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { MatProgressBar } from '@angular/material/progress-bar';
import dayjs from 'dayjs';
import { injectCalendarTexts } from '@framework/calendar/events/calendar-texts';
import { EventStyles } from '@framework/calendar/events/event-styles';
import { SharedTip } from '@framework/calendar/events/shared-tip';
import { DragSelectContainer, DragSelectItem } from '@framework/calendar/select/drag-select';
import { dayOfKey, localDate } from '@framework/calendar/state/days';
import { UserAvatar } from '@core/auth/user-avatar';
import { whenNewDay } from '@core/left-open';
import { RepeatedPresses } from '@core/presses';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { sameEmployee } from '@framework/values/employee-number';
import { injectCalendarLocale } from './periods';
import { injectPlannerTexts } from './planner-texts';

export interface GridCell {
  /** The tooltip's lines. Screen readers read them after the person's name and the day. */
  tip?: string;
  /** What screen readers read instead of `tip`, if the cell shows more than its tooltip says. */
  spoken?: string;
  nowork?: boolean;
  /** A click, Enter or Space emits `cellOpened`. */
  opens?: boolean;
}

export interface GridPerson {
  key: string;
  name?: string;
  /** The photo's complete URL. */
  photo?: string;
}

export interface GridRow extends GridPerson {
  /**
   * Only for a row that stands for several people, such as those with the same schedule. They are
   * listed when the row is expanded.
   */
  people?: GridPerson[];
}

/** A row's key and a day as "YYYYMMDD". */
export interface GridPlace {
  user: string;
  date: string;
}

export interface RowMove {
  previousIndex: number;
  currentIndex: number;
}

/** A cell that the arrow keys can reach. The head of a row has column -1 and no date. */
type Stop = GridPlace & { column: number };

/** Most teams are smaller, so all their rows are rendered at once. */
const ROWS_AT_ONCE = 30;

const ROW_STEPS: Record<string, number> = { ArrowUp: -1, ArrowDown: 1 };

/**
 * A grid with a row for each person, or group of people, and a column for each day. It adds
 * keyboard control and tooltips; the parent component provides the toolbar and the content of the
 * cells. Of a large team, only the first rows are rendered, and more as the user scrolls down.
 */
@Component({
  selector: 'people-grid',
  imports: [
    DragDropModule,
    DragSelectContainer,
    DragSelectItem,
    EventStyles,
    MatIcon,
    MatMenuModule,
    MatProgressBar,
    MoreCards,
    NgTemplateOutlet,
    SharedTip,
    UserAvatar,
  ],
  templateUrl: './people-grid.html',
  styleUrls: ['./people-grid.scss', './people-grid-rows.scss'],
  host: { '[class.dense]': 'dates().length > 7', '[style.--days]': 'dates().length' },
})
export class PeopleGrid<C extends GridCell> {
  readonly label = input.required<string>();
  readonly dates = input.required<string[]>();
  readonly rows = input.required<GridRow[]>();
  /**
   * Returns the cells of the row with that key: one for each day, or none while the period loads.
   * Only called for rendered rows.
   */
  readonly cellsOf = input.required<(key: string) => (C | undefined)[]>();
  readonly cell =
    input.required<TemplateRef<{ $implicit: C; row: GridRow; date: string; tabIndex: number }>>();
  /** The names of the public holidays, by day. */
  readonly holidays = input<Record<string, string | undefined>>({});
  readonly loading = input(false);
  readonly photos = input(true);
  /** Whether a tap shows the tooltip. For cells that open nothing when they are tapped. */
  readonly tipOnTap = input(false);
  readonly selectable = input(false);
  /** The keys of the expanded rows. */
  readonly openRows = input<readonly string[]>([]);
  /** Renders all rows at once, for an exported picture. */
  readonly whole = input(false);

  readonly moved = output<RowMove>();
  readonly removed = output<number>();
  readonly toggled = output<number>();
  readonly cellOpened = output<GridPlace>();
  readonly selected = output<GridPlace[]>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  readonly #app = inject(ApplicationRef);
  readonly #announcer = inject(LiveAnnouncer);
  readonly #presses = inject(RepeatedPresses);
  readonly #locale = injectCalendarLocale();
  protected readonly texts = injectPlannerTexts();
  protected readonly calendarTexts = injectCalendarTexts();
  protected readonly stops = viewChild.required<DragSelectContainer<Stop>>(DragSelectContainer);
  protected readonly selecting = signal(false);

  readonly #now = signal(dayjs());

  protected readonly columns = computed(() => {
    const { weekDays, firstWeekday, language } = this.#locale();
    const texts = this.calendarTexts();
    const today = this.#now().format('YYYYMMDD');
    return this.dates().map((date) => {
      const day = localDate(dayOfKey(date)).locale(language);
      const holiday = this.holidays()[date];
      const [isToday, isFree] = [date === today, holiday !== undefined];
      const name = day.format(texts.dayMask);
      const weekday = weekDays[(day.day() - firstWeekday + 7) % 7].toUpperCase();
      const spoken = said(name, isToday && texts.today, isFree && texts.freeDay, holiday);
      return { date, number: day.date(), weekday, name, spoken, holiday, isToday, isFree };
    });
  });

  /** While a period loads the people keep their names and photos, so that only the days change. */
  readonly #people = linkedSignal<[GridRow[], boolean], GridRow[]>({
    source: () => [this.rows(), this.loading()],
    computation: ([rows, loading], previous) => {
      const known = new Map(loading ? previous?.value.map((row) => [row.key, row]) : []);
      return rows.map((row) => {
        const before = known.get(row.key);
        return { ...row, name: row.name || before?.name, photo: row.photo || before?.photo };
      });
    },
  });

  protected readonly list = new GrowingList(this.#people, ROWS_AT_ONCE);

  protected readonly lines = computed(() =>
    (this.whole() ? this.#people() : this.list.visible()).map((row) => {
      const who = row.name || row.key;
      // Two rows may have the same name, such as two schedules, so add the key.
      const whole = [row.name, row.key].filter(Boolean).join(' ');
      const cells = this.cellsOf()(row.key);
      const days = this.columns().map(({ date, name }, column) => {
        const cell = cells.at(column);
        const what = cell?.spoken || cell?.tip || (cell?.nowork && this.calendarTexts().restDay);
        const stop: Stop = { user: row.key, date, column };
        return { cell, stop, spoken: said(who, name, what).replaceAll('\n', ', ') };
      });
      const head: Stop = { user: row.key, date: '', column: -1 };
      return { row, who, whole, head, days, isOpen: this.openRows().includes(row.key) };
    }),
  );

  /**
   * The number of rows for which the grid keeps space. If a load has removed all rows, it stays as
   * it was until the load ends.
   */
  protected readonly keptRows = linkedSignal<[number, boolean], number>({
    source: () => [this.lines().length, this.loading()],
    computation: ([count, loading], previous) => count || (loading ? (previous?.value ?? 0) : 0),
  });

  protected readonly keyOf = ({ user, column }: Stop) => `${column} ${user}`;
  protected readonly entry = computed(() => `0 ${this.rows().at(0)?.key}`);

  constructor() {
    whenNewDay(() => this.#now.set(dayjs()));
    // The Tab key must always reach a cell that exists. This runs after rendering, because the
    // inputs of `stops` aren't set before.
    afterRenderEffect(() => {
      const shown = this.lines().flatMap(({ head, days }) => [head, ...days.map((d) => d.stop)]);
      const stops = this.stops();
      // So that a drag also selects rows that were rendered after it began.
      stops.update();
      const active = untracked(stops.active) as string;
      if (!shown.map(this.keyOf).includes(active)) stops.active.set(this.entry());
    });
  }

  /** Focuses the grid. For a button of the parent component that disappears when it is clicked. */
  focus(): void {
    this.#host.querySelector<HTMLElement>('[role=grid]')?.focus({ preventScroll: true });
  }

  /**
   * Moves the focus from a search field to the row of the employee who was picked there. If that
   * row is new, and all others are rendered, the focus stays in the field, ready for the next name.
   */
  focusRowOf(employee: string): void {
    const [rows, box] = [this.rows(), this.#host.ownerDocument.activeElement];
    const found = rows.findIndex(({ key }) => sameEmployee(key, employee));
    // If the user has left the field by a click, scrolling would move the page under that click.
    if (!box?.matches('input') || (found < 0 && !this.list.hasMore())) return;
    const index = found < 0 ? rows.length : found;
    this.list.reach(index + 1);
    this.#focusRow(index, '[role=rowheader]');
  }

  /** Turns the key into a click, which `DelayedClicks` can delay while the data may be outdated. */
  protected press(cell: C | undefined, key: Event): void {
    if (!cell?.opens) return;
    key.preventDefault();
    (key.currentTarget as HTMLElement).click();
  }

  protected open(cell: C | undefined, { user, date }: Stop): void {
    if (cell?.opens) this.cellOpened.emit({ user, date });
  }

  protected moveByKey(event: KeyboardEvent, index: number): void {
    if (!(event.key in ROW_STEPS)) return;
    event.preventDefault();
    this.move(index, ROW_STEPS[event.key]);
  }

  protected move(previousIndex: number, step: number): void {
    const currentIndex = previousIndex + step;
    const { length } = this.rows();
    if (currentIndex < 0 || currentIndex >= length) return;
    const { who } = this.lines()[previousIndex];
    this.drawBelow(currentIndex);
    this.moved.emit({ previousIndex, currentIndex });
    this.#focusRow(currentIndex, '.handle');
    void this.#announcer.announce(this.texts().place(who, currentIndex + 1, length));
  }

  /**
   * Renders more rows below `index`. Call this when a key is pressed or a drag begins, since both
   * can only reach rows that exist by then.
   */
  protected drawBelow(index: number): void {
    const wanted = index + ROWS_AT_ONCE;
    if (!this.list.hasMore() || wanted <= this.lines().length) return;
    this.list.reach(wanted);
    this.#app.tick();
  }

  protected drop(move: RowMove): void {
    // The drop list moves the shifted rows back by itself, but not if more rows were rendered
    // during the drag.
    const rows = this.#host.querySelectorAll<HTMLElement>('.rows > .row');
    rows.forEach(({ style }) => (style.transform = ''));
    this.moved.emit(move);
  }

  protected remove(index: number): void {
    // The next row moves under the pointer. The rest of a double click must not remove it as well.
    this.#presses.swallowRest();
    const neighbour = Math.min(index, this.rows().length - 2);
    this.removed.emit(index);
    this.#focusRow(neighbour, '.remove');
  }

  protected endSelection(stops: Stop[]): void {
    this.selecting.set(false);
    this.stops().clearSelection();
    this.selected.emit(stops.filter(({ date }) => date).map(({ user, date }) => ({ user, date })));
  }

  /** Focuses a control of that row. If there is no such row, the grid itself gets the focus. */
  #focusRow(index: number, control: string): void {
    const focus = () => {
      const target = this.#host.querySelectorAll<HTMLElement>(control)[index];
      (target ?? this).focus();
    };
    afterNextRender(focus, { injector: this.#injector });
  }
}

const said = (...parts: unknown[]) => parts.filter(Boolean).join(', ');
