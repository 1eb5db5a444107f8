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
/** Pixels between a tooltip and its element. */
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
 * One tooltip for all elements with a `data-tip` in `area`, on hover and on focus. A year has
 * thousands of them, and a `matTooltip` on each would take longer than rendering the year.
 *
 * The tooltip often covers other such elements. So clicks pass through it, and it closes when the
 * pointer moves over one of them.
 */
@Component({
  selector: 'kel-shared-tip',
  imports: [MatTooltip],
  // A Material tooltip can't move to another element. So each element gets a new one, attached to
  // an invisible `span` over the element.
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
  /** Also shows the tooltip on a tap, for elements that have no other action. */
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
      // Scrolling closes the tooltip. Only a capturing listener hears inner elements scroll.
      this.#document.addEventListener('scroll', () => this.#leave(), { capture: true, signal });
      on('focusin', (target) => target.matches(':focus-visible') && this.#showFor(target));
      on('click', (target) => {
        if (!this.onTap()) return;
        // A click hides the open tooltip, even a click on its own element. So open a new one.
        this.#showFor();
        this.#showFor(target);
      });
      on('focusout', () => this.#showFor());
      // The text can change while the tooltip is open, or arrive after its element got the focus.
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

  /** Hides the tooltip after scrolling, when it would seem to belong to another element. */
  #leave(): void {
    const owner = this.#owner();
    if (!owner) return;
    this.#hovered = undefined;
    this.#showFor();
    // The browser also scrolls to an element that gets the focus. Then the tooltip must stay.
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
    // The tooltip may have closed by itself meanwhile, such as after a click.
    if (owner && owner === this.#owner()) return this.tooltip()?.show(this.delay());
    this.tips.set(
      owner ? [{ id: this.#count++, owner, text: textOf(owner), ...this.#placeBy(owner) }] : [],
    );
  }

  /**
   * Places the tooltip above or below its owner, if no other element with a tooltip is there. Else
   * places it over the owner.
   */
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
