import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';

const DELAY_MS = 1000;

/**
 * One tooltip for all elements with a `data-tip` in `area`, on hover and on focus. A year has thousands,
 * and a tooltip of its own on each would take longer than drawing it.
 */
@Component({
  selector: 'kel-shared-tip',
  imports: [MatTooltip],
  // A tooltip stays where it opened, so each owner gets a new one, on a stand-in that lies over it.
  template: `
    @for (tip of tips(); track tip.id) {
      <span
        matTooltipPosition="above"
        matTooltipClass="multilined-tooltip"
        [matTooltip]="tip.text"
        [matTooltipDisabled]="off() || !tip.text"
        [style]="tip.place"
      ></span>
    }
  `,
  styles: 'span { position: fixed; pointer-events: none; }',
  host: { 'aria-hidden': 'true' },
})
export class SharedTip {
  readonly area = input.required<HTMLElement>();
  readonly off = input(false);
  readonly delay = input(DELAY_MS);
  /** A tap shows the tooltip too, where it has nothing else to do. */
  readonly onTap = input(false);

  protected readonly tips = signal<
    { id: number; owner: HTMLElement; text: string; place: string }[]
  >([]);
  protected readonly tooltip = viewChild(MatTooltip);
  readonly #owner = computed(() => this.tips()[0]?.owner);
  #count = 0;

  constructor() {
    afterRenderEffect(() => this.tooltip()?.show(this.delay()));
    effect((onCleanup) => {
      const listening = new AbortController();
      const on = (name: string, listener: (target: Element, next: Element | null) => void) =>
        this.area().addEventListener(
          name,
          (event) =>
            listener(event.target as Element, (event as MouseEvent).relatedTarget as Element),
          { signal: listening.signal },
        );
      // Going on inside an element must not start its delay anew.
      on('mouseover', (target, from) => ownerOf(target) !== ownerOf(from) && this.#showFor(target));
      on('focusin', (target) => target.matches(':focus-visible') && this.#showFor(target));
      on('click', (target) => {
        if (!this.onTap()) return;
        // Any press hides an open tooltip, also one on its owner.
        this.#showFor();
        this.#showFor(target);
      });
      on('focusout', () => this.#showFor());
      on('mouseleave', (_, next) => next?.closest('.mat-mdc-tooltip-panel') || this.#showFor());
      onCleanup(() => listening.abort());
    });
    effect((onCleanup) => {
      const owner = this.#owner();
      if (!owner) return;
      // What it tells of can change while it is open, or between a press and the server's answer.
      const changes = new MutationObserver(() =>
        this.tips.update((tips) => tips.map((tip) => ({ ...tip, text: textOf(owner) }))),
      );
      changes.observe(owner, { attributeFilter: ['data-tip'] });
      onCleanup(() => changes.disconnect());
    });
  }

  #showFor(target?: Element): void {
    const owner = ownerOf(target);
    // The tooltip may have closed by itself since, as after the pointer was on it.
    if (owner && owner === this.#owner()) return this.tooltip()?.show(this.delay());
    if (!owner) return this.tips.set([]);
    const { left, top, width, height } = owner.getBoundingClientRect();
    const place = `left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`;
    this.tips.set([{ id: this.#count++, owner, text: textOf(owner), place }]);
  }
}

function ownerOf(target?: Element | null): HTMLElement | undefined {
  return target?.closest<HTMLElement>('[data-tip]') ?? undefined;
}

function textOf(owner: HTMLElement): string {
  return owner.dataset['tip'] ?? '';
}
