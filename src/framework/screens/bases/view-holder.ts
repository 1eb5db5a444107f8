import { DestroyRef, Directive, inject, model, signal } from '@angular/core';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { Latest } from '@core/latest';

/** A view, and a start that can be run again. */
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

  /** Only while the floating button is this screen's: a card or panel leaves its page's alone. */
  resetFab(): void {
    this.#fab.release(this);
  }

  /** Overtakes whatever the earlier starts still wait for. */
  protected beginRun(): void {
    this.#runs.drop();
  }

  /**
   * Settles as `work` does, but never once the screen has started again or is gone: the lines
   * after its `await` cannot write one employee's data into the next one's screen.
   */
  protected unlessOvertaken<R>(work: Promise<R>): Promise<R> {
    const isLatest = this.#runs.join();
    return work.finally(() => (isLatest() ? undefined : new Promise(() => {})));
  }

  /** Wraps a callback so that it does nothing once the screen has started again or is gone. */
  protected ifStillCurrent(work: () => void): () => void {
    const isLatest = this.#runs.join();
    return () => {
      if (isLatest()) work();
    };
  }

  /** Loads the view into `viewConfig`. Nothing when it can't be had, which `handleLostView` hears first. */
  protected async loadView(): Promise<ViewConfig | undefined> {
    const view = await this.unlessOvertaken(
      this.#views.loadInterface(this.viewName(), this.paramNames, this.paramValues),
    );
    this.viewConfig.set(view);
    if (!view) this.handleLostView();
    return view;
  }

  /** The start ends here: the view's file could not be read, or nobody has registered the view. */
  protected handleLostView(): void {}
}
