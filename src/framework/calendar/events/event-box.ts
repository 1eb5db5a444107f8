import { Component, computed, effect, inject, input } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { injectEventName, type ShownEvent } from './calendar-texts';

/** An event on one line: a button of 24 px around a lower box. */
@Component({
  selector: 'button[kelEventBox]',
  template: `
    <span class="event" [class]="classes()" [style]="event().style ?? {}">
      @if (event().tooltip) {
        <span class="type"></span>
      }
      <span class="desc">{{ event().description }}</span>
    </span>
  `,
  styleUrl: './event-box.scss',
  hostDirectives: [MatTooltip],
  host: { type: 'button', '[attr.aria-label]': 'name()' },
})
export class EventBox {
  readonly event = input.required<ShownEvent>({ alias: 'kelEventBox' });
  /** Further classes of the box, each with whether it applies. */
  readonly marks = input<Record<string, boolean | undefined>>({});

  readonly #nameOf = injectEventName();
  protected readonly name = computed(() => this.#nameOf(this.event()));
  protected readonly classes = computed(() => {
    const marks = Object.keys(this.marks()).filter((mark) => this.marks()[mark]);
    return [this.event().getEventCss(), ...marks].join(' ');
  });

  constructor() {
    const tooltip = inject(MatTooltip);
    // A long press would else keep a swipe from scrolling.
    tooltip.touchGestures = 'off';
    // Below, it would cover the next event.
    tooltip.position = 'after';
    tooltip.showDelay = 300;
    effect(() => (tooltip.message = this.event().tooltip));
  }
}
