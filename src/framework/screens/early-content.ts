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
 * A screen's content, rendered off the page before it's certain that it will show. Its first
 * requests are sent, but their replies are held back until `take`. So until then the content sets
 * no breadcrumb or floating button, and shows no error.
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

/**
 * Renders a template. If its content was created earlier, pass that as `started`, so that it isn't
 * created again.
 */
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
