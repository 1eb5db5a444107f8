import { booleanAttribute, Component, computed, input } from '@angular/core';
import { hoursText, injectEventName, tipOf, type ShownEvent } from './calendar-texts';

/**
 * An event on one line. The button is higher than the visible box, to be easier to hit. The view
 * that uses it must contain a `kel-shared-tip`, which shows the tooltips.
 */
@Component({
  selector: 'button[kelEventBox]',
  template: `
    <span class="event" [class]="classes()" [style]="event().style ?? {}">
      @if (event().tooltip) {
        <span class="type"></span>
      }
      <span class="desc">{{ event().description }}</span>
      @if (withHours()) {
        <span class="hours">{{ hours() }}</span>
      }
    </span>
  `,
  styleUrl: './event-box.scss',
  host: {
    type: 'button',
    '[attr.aria-label]': 'name()',
    '[attr.data-tip]': 'tip()',
    '[class.band]': 'days() > 1',
    '[style.--days]': 'days()',
  },
})
export class EventBox {
  readonly event = input.required<ShownEvent>({ alias: 'kelEventBox' });
  /** Additional CSS classes of the box. Those with the value `true` apply. */
  readonly marks = input<Record<string, boolean | undefined>>({});

  /** For an event's first box in a row: how many days it covers there. Otherwise 1. */
  readonly days = input(1);
  readonly withHours = input(false, { transform: booleanAttribute });

  readonly #nameOf = injectEventName();
  protected readonly tip = computed(() => tipOf(this.event()));
  protected readonly hours = computed(() => hoursText(this.event()));
  protected readonly name = computed(() => this.#nameOf(this.event()));
  protected readonly classes = computed(() => {
    const marks = Object.keys(this.marks()).filter((mark) => this.marks()[mark]);
    return [this.event().getEventCss(), ...marks].join(' ');
  });
}
