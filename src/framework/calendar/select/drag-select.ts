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

/** What has a press of its own, and so starts no selection. */
const CONTROLS = 'button, a, input';

interface Drag<T> {
  origin: DragSelectItem<T>;
  /** All measured from the corner of `origin`, so that scrolling on the way changes nothing. */
  start: Box;
  items: DragSelectItem<T>[];
  boxes: Box[];
  kept: T[];
  /** Until the pointer leaves the first item it may still be a click. */
  moved: boolean;
  listening: AbortController;
}

/**
 * Lets the user select its `dtsSelectItem`s: by a box dragged with the mouse, by clicks or taps, and by
 * keys. It is also their one stop for the Tab key, with selecting switched off too.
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
  /** A tap toggles one item, and leaves the others as they are. */
  readonly selectMode = input(false);
  readonly disableDrag = input(false);
  readonly disabled = input(false);
  /** Tells the items apart, where their values are made anew by each reload. */
  readonly keyOf = input<(value: T) => unknown>((value) => value);
  /** The key of the item at which Tab enters. It must be one that is shown. */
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
  /** The press began on a control or became a drag: the click at its end selects nothing. */
  #pressIsSpent = false;
  /** Where a box that Shift and the arrows span has its other corner, and what was selected before. */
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

  /** Measures the items again. Only a drag under way has any use for it: each gesture measures anew. */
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

  /** When what had the focus is gone (an event, after a reload), the active item takes it. */
  recoverFocus(): void {
    const { activeElement, body } = this.#document;
    if (this.#lastFocused?.isConnected === false && activeElement === body) this.focus();
  }

  /** Back to the active item: for a host whose menu or form, opened by a selection, has closed. */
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
    // Slipping off a button gives a click on the cell around it.
    this.#pressIsSpent = !!(event.target as Element).closest(CONTROLS);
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
   * The browser's own answer to a press scrolls: to the pressed cell that is half in view, and after a
   * pointer that leaves it, as when a text is marked.
   */
  protected holdPage(event: Event): void {
    if (!this.#drag) return;
    event.preventDefault();
    this.#drag.origin.element.focus({ preventScroll: true });
  }

  protected tap(event: MouseEvent): void {
    const item = this.#pressedItem(event);
    // A click without a count comes from a screen reader, and belongs to no press.
    if (!item || (event.detail && this.#pressIsSpent)) return;
    this.selectionStarted.emit();
    if (this.selectMode()) this.#toggle(item);
    else this.#select([item.value()]);
    this.#end();
  }

  protected handleKey(event: KeyboardEvent): void {
    const { key, shiftKey } = event;
    if (key === 'Escape') return this.#cancel();
    // Tab goes on to the buttons of an item that has just got the focus, once they are drawn so.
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

  /** True when a box was being dragged. */
  #endDrag(): boolean {
    const moved = !!this.#drag?.moved;
    this.#drag?.listening.abort();
    this.#drag = undefined;
    this.#pressIsSpent ||= moved;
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

/** A cell of a `dtsSelectContainer`, with any value. Its role is the host's to give: "gridcell". */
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
  /** Also for the buttons inside the item: Tab goes through those of the active one alone. */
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
