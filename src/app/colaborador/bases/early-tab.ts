import type { TemplateRef, ViewRef } from '@angular/core';
import type { HttpApiService } from '@core/http/http-api-service';

/**
 * A tab's content, started off the page before anyone knows that the tab shows. Its first requests
 * go out, but it hears no reply until it is taken: so it sets no breadcrumb or floating button, and
 * tells no failure.
 */
export class EarlyTab {
  readonly #content: ViewRef;
  #decide!: (isWanted: boolean) => void;

  constructor(
    readonly template: TemplateRef<unknown>,
    api: HttpApiService,
  ) {
    this.#content = template.createEmbeddedView({});
    const isWanted = new Promise<boolean>((resolve) => (this.#decide = resolve));
    api.askAhead(isWanted, () => this.#content.detectChanges());
  }

  take(): ViewRef {
    this.#decide(true);
    return this.#content;
  }

  drop(): void {
    this.#content.destroy();
    this.#decide(false);
  }
}
