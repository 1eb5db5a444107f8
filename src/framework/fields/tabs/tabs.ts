import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectorRef,
  Component,
  inject,
  Input,
  input,
  output,
  signal,
  type TemplateRef,
} from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { TourStep } from '@core/tour/tour-step';

export interface TabEntry {
  /** The guided-tour step on the tab's label. */
  name: string;
  label: string | false;
  template: TemplateRef<unknown>;
  visible: boolean | '';
}

export type TabEntryList = TabEntry[];

/** Tabs whose content is made at each visit and dropped on leaving. New entries make it anew. */
@Component({
  selector: 'kel-ng-ui-tabs',
  imports: [MatTabsModule, NgTemplateOutlet, TourStep],
  templateUrl: './tabs.html',
  styleUrl: './tabs.scss',
})
export class KelNgUiTabs {
  readonly tabs = input<TabEntryList>([]);
  readonly selectedIndexChange = output<number>();

  readonly #view = inject(ChangeDetectorRef);
  readonly #selectedIndex = signal(0);

  /** Among the shown tabs. Not a `model()`, which stays silent when the host sets it. */
  @Input()
  set selectedIndex(index: number) {
    this.#selectedIndex.set(index);
    this.selectedIndexChange.emit(index);
  }

  get selectedIndex(): number {
    return this.#selectedIndex();
  }

  updateIndex({ index }: { index: number }): void {
    this.selectedIndex = index;
    // Bound only at the next drawing, this index would undo a click that came in between.
    this.#view.detectChanges();
  }

  // This is no `computed`, since a host may change its list in place.
  protected shownTabs(): TabEntryList {
    return this.tabs().filter((tab) => tab.visible);
  }
}
