import { DestroyRef, Directive, inject, model, signal } from '@angular/core';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { Latest } from '@core/latest';

/**
 * Loads a screen's view. When the screen starts again, it ignores the replies that it was still
 * waiting for.
 */
@Directive()
export abstract class ViewHolder {
  readonly #views = inject(KelNgViewConfigService);
  readonly #fab = inject(KelFabService);
  readonly #runs = new Latest();

  readonly viewName = model('');
  readonly viewConfig = model<ViewConfig>();
  readonly loaded = signal(false);
  paramNames?: string[];
  paramValues?: string[];

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.beginRun();
      this.#fab.release(this);
    });
  }

  /** Resets the floating button only if this screen owns it: a card must not reset its page's. */
  resetFab(): void {
    this.#fab.release(this);
  }

  /** Call it at each start. Replies that an earlier start is still waiting for are then ignored. */
  protected beginRun(): void {
    this.#runs.drop();
  }

  /**
   * Settles as `work` does, but never settles once the screen has started again or is destroyed.
   * So the lines after its `await` can't write one employee's data into the next one's screen.
   */
  protected unlessOvertaken<R>(work: Promise<R>): Promise<R> {
    const isLatest = this.#runs.join();
    return work.finally(() => (isLatest() ? undefined : new Promise(() => {})));
  }

  /** Wraps a callback so that it does nothing once the screen has started again or is gone. */
  protected ifStillCurrent<R>(work: () => R): () => R | undefined {
    const isLatest = this.#runs.join();
    return () => (isLatest() ? work() : undefined);
  }

  /**
   * Loads the view into `viewConfig`. On failure calls `handleLostView`, and returns `undefined`.
   */
  protected async loadView(): Promise<ViewConfig | undefined> {
    const view = await this.unlessOvertaken(
      this.#views.loadInterface(this.viewName(), this.paramNames, this.paramValues),
    );
    this.viewConfig.set(view);
    if (!view) this.handleLostView();
    return view;
  }

  /** Called if the view can't be read, or isn't registered. Override this to show an error. */
  protected handleLostView(): void {}
}
