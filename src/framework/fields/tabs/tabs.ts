import {
  afterEveryRender,
  ChangeDetectorRef,
  Component,
  ElementRef,
  inject,
  Input,
  input,
  output,
  signal,
  viewChild,
  type OnChanges,
  type TemplateRef,
  type ViewRef,
} from '@angular/core';
import { MatTabGroup, MatTabsModule, type MatTabHeader } from '@angular/material/tabs';
import { TourStep } from '@core/tour/tour-step';
import { UnsavedForms } from '@core/unsaved-forms';
import { ContentOf } from '@framework/screens/early-content';

export interface TabEntry {
  /** The guided-tour step on the tab's label. */
  name: string;
  label: string | false;
  template: TemplateRef<unknown>;
  visible: boolean | '';
  /** Content already rendered from `template`, to be used the first time that the tab opens. */
  started?: ViewRef;
}

export type TabEntryList = TabEntry[];

/**
 * How many renderings in a row scroll to the selected label. One isn't enough: Material's arrow
 * buttons appear only afterwards, and may cover the label.
 */
const DRAWINGS_TO_REVEAL = 3;

/**
 * Tabs. A tab's content is created each time the tab is opened, and destroyed when the user leaves
 * it. If the open tab's entry is replaced by a new object, its content is created again.
 */
@Component({
  selector: 'kel-ng-ui-tabs',
  imports: [ContentOf, MatTabsModule, TourStep],
  templateUrl: './tabs.html',
  styleUrl: './tabs.scss',
  host: { '(window:resize)': 'followWidth()' },
})
export class KelNgUiTabs implements OnChanges {
  readonly tabs = input<TabEntryList>([]);
  readonly selectedIndexChange = output<number>();

  readonly #unsaved = inject(UnsavedForms);
  readonly #view = inject(ChangeDetectorRef);
  readonly #selectedIndex = signal(0);
  private readonly group = viewChild(MatTabGroup);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  #toReveal = { index: 0, drawings: 0 };
  /** The width for which the selected label was revealed. */
  #width = 0;

  constructor() {
    afterEveryRender(() => this.#scrollToLabel());
    // If a form has unsaved changes, the click must not reach Material, which can't refuse to
    // change tabs.
    for (const press of ['click', 'keydown']) {
      this.#element.addEventListener(press, (event) => this.#askToLeave(event), { capture: true });
    }
  }

  /** The index among the visible tabs. A `model()` would emit nothing when the parent sets it. */
  @Input()
  set selectedIndex(index: number) {
    this.#selectedIndex.set(index);
    this.selectedIndexChange.emit(index);
  }

  get selectedIndex(): number {
    return this.#selectedIndex();
  }

  ngOnChanges(): void {
    this.reveal(this.selectedIndex);
  }

  updateIndex({ index }: { index: number }): void {
    this.selectedIndex = index;
    this.reveal(index);
    // Pass the index to Material now: done at the next rendering, it could undo a later click.
    this.#view.detectChanges();
  }

  // This is no `computed`, since the parent component may change its list in place.
  protected shownTabs(): TabEntryList {
    return this.tabs().filter((tab) => tab.visible);
  }

  protected reveal(index: number): void {
    this.#toReveal = { index, drawings: index ? DRAWINGS_TO_REVEAL : 0 };
  }

  /**
   * Reveals the selected label again after a change of width. After a change of height, such as by a
   * phone's keyboard, the labels stay where the user put them.
   */
  protected followWidth(): void {
    if (this.#element.clientWidth !== this.#width) this.reveal(this.selectedIndex);
  }

  #askToLeave(press: Event): void {
    if (press instanceof KeyboardEvent && press.key !== 'Enter' && press.key !== ' ') return;
    const labels = this.group()?._tabHeader?._items.toArray() ?? [];
    const index = labels.findIndex(({ elementRef }) =>
      elementRef.nativeElement.contains(press.target as Node),
    );
    if (index < 0 || index === this.selectedIndex || !this.#unsaved.isAny()) return;
    press.preventDefault();
    press.stopPropagation();
    void this.#unsaved.mayLeave().then((mayLeave) => mayLeave && (this.selectedIndex = index));
  }

  /**
   * Scrolls to the selected label again. Material does so before its arrow buttons appear, one of
   * which may then cover the label. There is no public method to repeat it.
   */
  #scrollToLabel(): void {
    const header = this.group()?._tabHeader as MatTabHeader | undefined;
    if (!header || !this.#toReveal.drawings) return;
    this.#width = this.#element.clientWidth;
    header._scrollToLabel(this.#toReveal.index);
    header.updatePagination();
    this.#toReveal.drawings = header._showPaginationControls ? this.#toReveal.drawings - 1 : 0;
  }
}
