import { Component, inject, signal } from '@angular/core';
import dayjs from 'dayjs';
import { PageBase } from '@framework/screens/bases/page-base';
import { TIME_MASK } from '@framework/values/date-formats';
import { ClockButton } from './clock-button';
import { ClockingService } from './clocking-service';
import { TimeClock } from './time-clock';

/** A small clock with the button that clocks in and out, for any page that wants one. */
@Component({
  selector: 'marcacaoPonto',
  imports: [ClockButton],
  template: `
    @if (loaded()) {
      <p class="hour">{{ getHours() }}</p>
      <p class="date">{{ date() }}</p>
      <clock-button
        appearance="filled"
        [clock]="clock"
        [entryLabel]="getLabel('entry')"
        [exitLabel]="getLabel('exit')"
        (pressed)="marcacao()"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      text-align: center;
    }

    .hour {
      margin: 0;
      font: var(--mat-sys-display-medium);
    }

    .date {
      margin: 0 0 var(--kel-space-4);
      color: var(--mat-sys-on-surface-variant);
    }
  `,
})
export class ClockingCard extends PageBase {
  readonly #service = inject(ClockingService);

  protected readonly clock = new TimeClock('MP');
  protected readonly date = signal('');

  constructor() {
    super();
    this.viewName.set('FenwaClocking');
  }

  /** The card is no page of its own, so it leaves the header's location alone. */
  override afterGetView(): void {
    dayjs.locale(this.config.getLanguage());
    const [moment, year] = ['LLLL', 'YYYY'].map((mask) => dayjs().format(mask));
    this.date.set(moment.slice(0, moment.lastIndexOf(year) + year.length));
  }

  /** A clock that shows has just been told what comes next. */
  override async get(): Promise<void> {
    if (this.loaded()) return;
    await this.clock.askDirection();
    this.loaded.set(true);
  }

  getHours(): string {
    return this.clock.now().format(TIME_MASK);
  }

  async marcacao(): Promise<void> {
    if (await this.clock.mark()) this.#service.setIsMark(true);
  }
}
