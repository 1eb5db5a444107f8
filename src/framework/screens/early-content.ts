import {
  Directive,
  inject,
  input,
  ViewContainerRef,
  type OnChanges,
  type TemplateRef,
  type ViewRef,
} from '@angular/core';
import type { HttpApiService } from '@core/http/http-api-service';

/**
 * A screen's content, started off the page before anyone knows that it shows. Its first requests go
 * out, but it hears no reply until it is taken: so it sets no breadcrumb or floating button, and
 * tells no failure.
 */
export class EarlyContent {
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

/** Places what `started` has ready, and a new content of the template at each later visit. */
@Directive({ selector: '[contentOf]' })
export class ContentOf implements OnChanges {
  readonly #place = inject(ViewContainerRef);

  readonly contentOf = input.required<TemplateRef<unknown>>();
  readonly started = input<ViewRef>();

  ngOnChanges(): void {
    const started = this.started();
    this.#place.clear();
    if (started && !started.destroyed) this.#place.insert(started);
    else this.#place.createEmbeddedView(this.contentOf());
  }
}
