import {
  afterEveryRender,
  ApplicationRef,
  computed,
  DestroyRef,
  Directive,
  DOCUMENT,
  ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  output,
} from '@angular/core';
import { middleOf, neighbour, pointAt, touched, type Box } from './boxes';

/** Elements with a click action of their own. A click on them selects nothing. */
const CONTROLS = 'button, a, input';

interface Drag<T> {
  origin: DragSelectItem<T>;
  /** Relative to the corner of `origin`, like `boxes`: so the user can scroll while dragging. */
  start: Box;
  items: DragSelectItem<T>[];
  boxes: Box[];
  kept: T[];
  /** False until the pointer leaves the first item, since it may still be a click. */
  moved: boolean;
  listening: AbortController;
}

/**
 * Lets the user select the `dtsSelectItem`s inside: by dragging a box with the mouse, by clicks or
 * taps, and by keys. Also makes them a single stop for the Tab key, even while it is `disabled`.
 */
@Directive({
  selector: '[dtsSelectContainer]',
  exportAs: 'dtsSelectContainer',
  host: {
    class: 'dts-select-container',
    '[class.dts-selectable]': '!disabled()',
    '(pointerdown)': 'press($event)',
    '(mousedown)': 'holdPage($event)',
    '(click)': 'tap($event)',
    '(keydown)': 'handleKey($event)',
    '(focusin)': 'followFocus($event)',
  },
})
export class DragSelectContainer<T> {
  /** The values in the order of their items on screen. */
  readonly selectedItems = model<T[]>([]);
  /** If true, a click toggles an item and keeps the others. If not, it selects that item alone. */
  readonly selectMode = input(false);
  readonly disableDrag = input(false);
  readonly disabled = input(false);
  /** Identifies a value, since each reload may create new value objects for the same items. */
  readonly keyOf = input<(value: T) => unknown>((value) => value);
  /** The key of the item that the Tab key reaches first. That item must be rendered. */
  readonly entry = input.required<unknown>();
  readonly selectionStarted = output();
  readonly selectionEnded = output<T[]>();

  /** The key of the item that has, or last had, the focus. */
  readonly active = linkedSignal(() => this.entry());
  readonly selectedKeys = computed(() => new Set(this.selectedItems().map(this.keyOf())));
  readonly items = new Map<Element, DragSelectItem<T>>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #document = inject(DOCUMENT);
  readonly #app = inject(ApplicationRef);
  #drag?: Drag<T>;
  /** The pointer went down on a control, or has dragged: the click that follows selects nothing. */
  #ignoresClick = false;
  /** For selecting with Shift and arrow keys: the first item, and what was selected before. */
  #anchor?: { item: DragSelectItem<T>; kept: T[] };
  #lastFocused?: Element;

  constructor() {
    afterEveryRender(() => this.recoverFocus());
    inject(DestroyRef).onDestroy(() => this.#endDrag());
  }

  clearSelection(): void {
    this.#anchor = undefined;
    if (this.selectedItems().length) this.selectedItems.set([]);
  }

  /** Measures the items again, in case they moved during a drag. Otherwise does nothing. */
  update(): void {
    if (!this.#drag) return;
    const { left, top } = this.#drag.origin.box();
    this.#drag.items = this.#inOrder();
    this.#drag.boxes = this.#drag.items.map((item) => {
      const box = item.box();
      return {
        left: box.left - left,
        top: box.top - top,
        right: box.right - left,
        bottom: box.bottom - top,
      };
    });
  }

  /** Focuses the active item if the focused element was removed, such as an event by a reload. */
  recoverFocus(): void {
    const { activeElement, body } = this.#document;
    if (this.#lastFocused?.isConnected === false && activeElement === body) this.focus();
  }

  /** Focuses the active item. Call this when a menu or form that a selection opened has closed. */
  focus(): void {
    const item = [...this.items.values()].find(({ isActive }) => isActive());
    item?.element.focus({ preventScroll: true });
  }

  protected followFocus({ target }: Event): void {
    this.#lastFocused = target as Element;
    const item = this.#itemAround(target as Element);
    if (item) this.active.set(item.key());
  }

  /** Only a mouse drags: a finger's swipe scrolls. */
  protected press(event: PointerEvent): void {
    this.#endDrag();
    // If the pointer slips off a button, the browser fires a click on the cell around it.
    this.#ignoresClick = !!(event.target as Element).closest(CONTROLS);
    const origin = this.#pressedItem(event);
    if (!origin || this.disableDrag() || event.pointerType !== 'mouse' || event.button) return;

    const kept = this.selectMode() ? this.selectedItems() : [];
    const start = pointFrom(origin, event);
    const drag = {
      origin,
      start,
      items: [],
      boxes: [],
      kept,
      moved: false,
      listening: new AbortController(),
    };
    this.#drag = drag;
    this.update();
    const { signal } = drag.listening;
    this.#document.addEventListener('pointermove', (move) => this.#dragTo(drag, move), { signal });
    this.#document.addEventListener('pointerup', () => this.#release(), { signal });
    this.#document.addEventListener('pointercancel', () => this.#cancel(), { signal });
  }

  /**
   * Keeps the browser from scrolling during a drag. It would scroll to a cell that is only half in
   * view, and follow a pointer that leaves the view, as when selecting text.
   */
  protected holdPage(event: Event): void {
    if (!this.#drag) return;
    event.preventDefault();
    this.#drag.origin.element.focus({ preventScroll: true });
  }

  protected tap(event: MouseEvent): void {
    const item = this.#pressedItem(event);
    // A click with `detail` 0 comes from a screen reader, and follows no `pointerdown`.
    if (!item || (event.detail && this.#ignoresClick)) return;
    this.selectionStarted.emit();
    if (this.selectMode()) this.#toggle(item);
    else this.#select([item.value()]);
    this.#end();
  }

  protected handleKey(event: KeyboardEvent): void {
    const { key, shiftKey } = event;
    if (key === 'Escape') return this.#cancel();
    // Renders now: only then can Tab reach the buttons inside an item that has just got the focus.
    if (key === 'Tab') return this.#app.tick();
    const item = this.items.get(event.target as Element);
    if (!item || event.altKey || event.ctrlKey || event.metaKey) return;

    if (/^(Arrow|Home$|End$)/.test(key)) {
      const next = this.#itemTowards(item, key);
      if (shiftKey && !this.disabled()) this.#extend(item, next);
      else this.#anchor = undefined;
      next.element.focus();
    } else if (key === ' ' && !this.disabled()) {
      this.#toggle(item);
    } else if (key === 'Enter' && !this.disabled()) {
      this.selectionStarted.emit();
      if (!this.selectedItems().length) this.#select([item.value()]);
      this.#end();
    } else {
      return;
    }
    event.preventDefault();
  }

  #dragTo(drag: Drag<T>, event: PointerEvent): void {
    const inBox = touched(drag.boxes, drag.start, pointFrom(drag.origin, event));
    if (!drag.moved) {
      if (inBox.length < 2) return;
      drag.moved = true;
      this.selectionStarted.emit();
    }
    this.#select([...drag.kept, ...inBox.map((index) => drag.items[index].value())]);
  }

  #release(): void {
    if (this.#endDrag()) this.#end();
  }

  #cancel(): void {
    const wasDragging = this.#endDrag();
    this.clearSelection();
    if (wasDragging) this.#end();
  }

  /** Returns whether the user was selecting items by dragging. */
  #endDrag(): boolean {
    const moved = !!this.#drag?.moved;
    this.#drag?.listening.abort();
    this.#drag = undefined;
    this.#ignoresClick ||= moved;
    return moved;
  }

  #end(): void {
    this.#anchor = undefined;
    this.selectionEnded.emit(this.selectedItems());
  }

  #toggle(item: DragSelectItem<T>): void {
    this.#anchor = undefined;
    const others = this.selectedItems().filter((value) => this.keyOf()(value) !== item.key());
    this.#select(item.selected() ? others : [...others, item.value()]);
  }

  #extend(from: DragSelectItem<T>, to: DragSelectItem<T>): void {
    const { item, kept } = (this.#anchor ??= { item: from, kept: this.selectedItems() });
    const items = this.#inOrder();
    const boxes = items.map((each) => each.box());
    const inBox = touched(boxes, middleOf(item.box()), middleOf(to.box()));
    this.#select([...kept, ...inBox.map((index) => items[index].value())]);
  }

  #select(values: T[]): void {
    const keys = new Set(values.map(this.keyOf()));
    const held = this.selectedKeys();
    if (keys.size === held.size && [...keys].every((key) => held.has(key))) return;
    const items = this.#inOrder().filter((item) => keys.has(item.key()));
    this.selectedItems.set(items.map((item) => item.value()));
  }

  #itemTowards(from: DragSelectItem<T>, key: string): DragSelectItem<T> {
    if (key.startsWith('Arrow')) {
      const items = this.#inOrder();
      return items[
        neighbour(
          items.map((item) => item.box()),
          items.indexOf(from),
          key,
        )
      ];
    }
    const row = this.#inOrder(from.element.closest('[role=row]') ?? this.#host);
    return row[key === 'Home' ? 0 : row.length - 1];
  }

  #inOrder(within: Element = this.#host): DragSelectItem<T>[] {
    const elements = Array.from(within.querySelectorAll('.dts-select-item'));
    return elements.flatMap((element) => this.items.get(element) ?? []);
  }

  #pressedItem({ target }: Event): DragSelectItem<T> | undefined {
    const element = target as Element;
    return this.disabled() || element.closest(CONTROLS) ? undefined : this.#itemAround(element);
  }

  #itemAround(element: Element): DragSelectItem<T> | undefined {
    return this.items.get(element.closest('.dts-select-item') ?? element);
  }
}

/** A selectable cell in a `dtsSelectContainer`. The template sets its role, such as "gridcell". */
@Directive({
  selector: '[dtsSelectItem]',
  exportAs: 'dtsSelectItem',
  host: {
    class: 'dts-select-item',
    '[class.selected]': 'selected()',
    '[attr.aria-selected]': 'container.disabled() ? null : selected()',
    '[tabIndex]': 'tabIndex()',
  },
})
export class DragSelectItem<T> {
  readonly value = input.required<T>({ alias: 'dtsSelectItem' });

  protected readonly container = inject<DragSelectContainer<T>>(DragSelectContainer);
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly key = computed(() => this.container.keyOf()(this.value()));
  readonly selected = computed(() => this.container.selectedKeys().has(this.key()));
  readonly isActive = computed(() => this.container.active() === this.key());
  /** Also for the buttons inside the item: Tab only reaches those of the active item. */
  readonly tabIndex = computed(() => (this.isActive() ? 0 : -1));

  constructor() {
    this.container.items.set(this.element, this);
    inject(DestroyRef).onDestroy(() => this.container.items.delete(this.element));
  }

  box(): Box {
    return this.element.getBoundingClientRect();
  }
}

function pointFrom<T>(origin: DragSelectItem<T>, { clientX, clientY }: PointerEvent): Box {
  const { left, top } = origin.box();
  return pointAt(clientX - left, clientY - top);
}
