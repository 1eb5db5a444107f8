import {
  afterRenderEffect,
  Component,
  computed,
  DOCUMENT,
  effect,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MAT_TOOLTIP_DEFAULT_OPTIONS, MatTooltip } from '@angular/material/tooltip';

const DELAY_MS = 1000;
/** Between a tooltip and what it stands beside. */
const GAP = 8;
const LINE = 24;

interface Tip {
  id: number;
  owner: HTMLElement;
  text: string;
  position: 'above' | 'below';
  place: string;
}

/**
 * One tooltip for all elements with a `data-tip` in `area`, on hover and on focus. A year has thousands,
 * and a tooltip of its own on each would take longer than drawing it.
 *
 * It often lies over other such elements. So it lets every press through, and the pointer may rest on it
 * only where it finds none of them below.
 */
@Component({
  selector: 'kel-shared-tip',
  imports: [MatTooltip],
  // A tooltip stays where it opened, so each owner gets a new one, on a stand-in that lies over it.
  template: `
    @for (tip of tips(); track tip.id) {
      <span
        matTooltipClass="multilined-tooltip"
        [matTooltipPosition]="tip.position"
        [matTooltip]="tip.text"
        [matTooltipDisabled]="off() || !tip.text"
        [style]="tip.place"
      ></span>
    }
  `,
  styles: 'span { position: fixed; pointer-events: none; }',
  host: { 'aria-hidden': 'true' },
  providers: [
    {
      provide: MAT_TOOLTIP_DEFAULT_OPTIONS,
      useFactory: () => ({
        ...inject(MAT_TOOLTIP_DEFAULT_OPTIONS, { skipSelf: true }),
        disableTooltipInteractivity: true,
      }),
    },
  ],
})
export class SharedTip {
  readonly area = input.required<HTMLElement>();
  readonly off = input(false);
  readonly delay = input(DELAY_MS);
  /** A tap shows the tooltip too, where it has nothing else to do. */
  readonly onTap = input(false);

  protected readonly tips = signal<Tip[]>([]);
  protected readonly tooltip = viewChild(MatTooltip);
  readonly #document = inject(DOCUMENT);
  readonly #owner = computed(() => this.tips()[0]?.owner);
  #hovered?: HTMLElement;
  #count = 0;

  constructor() {
    afterRenderEffect(() => this.tooltip()?.show(this.delay()));
    effect((onCleanup) => {
      const area = this.area();
      const listening = new AbortController();
      const { signal } = listening;
      const on = (name: string, listener: (target: Element) => void) =>
        area.addEventListener(name, ({ target }) => listener(target as Element), { signal });
      this.#document.addEventListener('mousemove', (event) => this.#follow(event), { signal });
      // Any scrolling closes the tooltip. Within the page, only a capturing listener hears of it.
      this.#document.addEventListener('scroll', () => this.#leave(), { capture: true, signal });
      on('focusin', (target) => target.matches(':focus-visible') && this.#showFor(target));
      on('click', (target) => {
        if (!this.onTap()) return;
        // Any press hides an open tooltip, also one on its owner.
        this.#showFor();
        this.#showFor(target);
      });
      on('focusout', () => this.#showFor());
      // What an element tells can change while its tooltip is open, or come after the focus did.
      const changes = new MutationObserver(() => {
        const owner = this.#owner();
        if (!owner) this.#showFor(area.querySelector('[data-tip]:focus-visible'));
        else this.tips.update(([tip]) => (textOf(owner) ? [{ ...tip, text: textOf(owner) }] : []));
      });
      changes.observe(area, { attributeFilter: ['data-tip'], subtree: true });
      onCleanup(() => {
        listening.abort();
        changes.disconnect();
      });
    });
  }

  #follow({ target, clientX, clientY }: MouseEvent): void {
    const owner = this.area().contains(target as Node) ? ownerOf(target as Element) : undefined;
    if (owner === this.#hovered || (!owner && this.#isOnTip(clientX, clientY))) return;
    this.#hovered = owner;
    this.#showFor(owner);
  }

  /** Hides the tooltip, which would read as that of whatever has moved to its side. */
  #leave(): void {
    const owner = this.#owner();
    if (!owner) return;
    this.#hovered = undefined;
    this.#showFor();
    // The browser also scrolls to what gets the focus: that keeps its tooltip.
    const { top, bottom } = owner.getBoundingClientRect();
    const isInView = bottom >= 0 && top <= this.#document.documentElement.clientHeight;
    if (isInView && owner.matches(':focus-visible')) this.#showFor(owner);
  }

  #isOnTip(x: number, y: number): boolean {
    const box = this.#document
      .querySelector('.multilined-tooltip.mat-mdc-tooltip-show')
      ?.getBoundingClientRect();
    if (!box) return false;
    const { left, right, top, bottom } = box;
    return x >= left && x <= right && y >= top - GAP && y <= bottom + GAP;
  }

  #showFor(target?: Element | null): void {
    const owner = ownerOf(target);
    // The tooltip may have closed by itself since, as after a press.
    if (owner && owner === this.#owner()) return this.tooltip()?.show(this.delay());
    this.tips.set(
      owner ? [{ id: this.#count++, owner, text: textOf(owner), ...this.#placeBy(owner) }] : [],
    );
  }

  /** Beside its owner where that hides no other one, else over the owner itself. */
  #placeBy(owner: HTMLElement): Pick<Tip, 'position' | 'place'> {
    const { left, top, bottom, width, height } = owner.getBoundingClientRect();
    const isFree = (y: number) => !ownerOf(this.#document.elementFromPoint(left + width / 2, y));
    const placed = (position: Tip['position'], from = top, tall = height) => ({
      position,
      place: `left: ${left}px; top: ${from}px; width: ${width}px; height: ${tall}px`,
    });
    if (isFree(top - LINE)) return placed('above');
    return isFree(bottom + LINE) ? placed('below') : placed('above', bottom + GAP, 0);
  }
}

function ownerOf(target?: Element | null): HTMLElement | undefined {
  return target?.closest<HTMLElement>('[data-tip]') ?? undefined;
}

function textOf(owner: HTMLElement): string {
  return owner.dataset['tip'] ?? '';
}
