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
  /** Content that the host has made from `template` ahead of time. It serves the first visit. */
  started?: ViewRef;
}

export type TabEntryList = TabEntry[];

/** How many drawings it takes to reveal a label: one for each arrow, and one for the label. */
const DRAWINGS_TO_REVEAL = 3;

/** Tabs whose content is made at each visit and dropped on leaving. New entries make it anew. */
@Component({
  selector: 'kel-ng-ui-tabs',
  imports: [ContentOf, MatTabsModule, TourStep],
  templateUrl: './tabs.html',
  styleUrl: './tabs.scss',
})
export class KelNgUiTabs implements OnChanges {
  readonly tabs = input<TabEntryList>([]);
  readonly selectedIndexChange = output<number>();

  readonly #unsaved = inject(UnsavedForms);
  readonly #view = inject(ChangeDetectorRef);
  readonly #selectedIndex = signal(0);
  private readonly group = viewChild(MatTabGroup);
  #toReveal = { index: 0, drawings: 0 };

  constructor() {
    afterEveryRender(() => this.#scrollToLabel());
    // Material has no way to refuse a tab, so it must not hear of the press.
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    for (const press of ['click', 'keydown']) {
      element.addEventListener(press, (event) => this.#askToLeave(event), { capture: true });
    }
  }

  /** Among the shown tabs. Not a `model()`, which stays silent when the host sets it. */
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
    // Bound only at the next drawing, this index would undo a click that came in between.
    this.#view.detectChanges();
  }

  // This is no `computed`, since a host may change its list in place.
  protected shownTabs(): TabEntryList {
    return this.tabs().filter((tab) => tab.visible);
  }

  protected reveal(index: number): void {
    this.#toReveal = { index, drawings: index ? DRAWINGS_TO_REVEAL : 0 };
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
   * Material scrolls to a label before the arrow that this brings has taken its room, so the label
   * ends under the other arrow. It has no public way to scroll again.
   */
  #scrollToLabel(): void {
    const header = this.group()?._tabHeader as MatTabHeader | undefined;
    if (!header || !this.#toReveal.drawings) return;
    header._scrollToLabel(this.#toReveal.index);
    header.updatePagination();
    this.#toReveal.drawings = header._showPaginationControls ? this.#toReveal.drawings - 1 : 0;
  }
}
