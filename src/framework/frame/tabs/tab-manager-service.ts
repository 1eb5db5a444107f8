import { Injectable, signal } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { nextTurn } from '@core/next-turn';

export interface TabChangeEvent {
  status: true;
  /** The view id of the tab, or `undefined` if no tab is visible. */
  tabName: string | undefined;
  label: string;
  /** Among the visible tabs, from 0. */
  index: number;
  /** Milliseconds since the epoch. */
  ts: number;
}

/** Remembers which tab is active, and announces changes. */
@Injectable({ providedIn: 'root' })
export class KelTabManagerService {
  readonly #activeView = signal<string | undefined>('');
  readonly #activeTabLabel = signal('');
  readonly #activeTabIndex = signal(0);
  readonly #changes = new Subject<TabChangeEvent>();

  getActiveTabLabel(): string {
    return this.#activeTabLabel();
  }

  getActiveView(): string | undefined {
    return this.#activeView();
  }

  // Public API: organisations' own screens use these.

  tabChange(event: TabChangeEvent): void {
    this.#activeTabLabel.set(event.label);
    this.#activeTabIndex.set(event.index);
    this.#changes.next(event);
  }

  getTabChange(): Observable<TabChangeEvent> {
    return this.#changes.asObservable();
  }

  getActiveIndex(): number {
    return this.#activeTabIndex();
  }

  /** Until the next turn of the event loop, `getActiveView` still returns the old view. */
  setActiveView(view: string | undefined): void {
    nextTurn(() => this.#activeView.set(view));
  }

  isTabActive(view: string | undefined): boolean {
    return this.#activeView() === view;
  }

  reset(): void {
    this.#activeView.set('');
    this.#activeTabLabel.set('');
    this.#activeTabIndex.set(0);
  }
}
