import { Component, inject, signal } from '@angular/core';
import dayjs from 'dayjs';
import { ConfigService } from '@core/config/config-service';
import { ViewBase } from '@framework/screens/bases/view-base';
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
export class ClockingCard extends ViewBase {
  readonly #service = inject(ClockingService);
  readonly #config = inject(ConfigService);

  protected readonly clock = new TimeClock('MP');
  protected readonly date = signal('');

  constructor() {
    super();
    this.viewName.set('FenwaClocking');
  }

  override setConfigurations(): void {
    dayjs.locale(this.#config.getLanguage());
    const [moment, year] = ['LLLL', 'YYYY'].map((mask) => dayjs().format(mask));
    this.date.set(moment.slice(0, moment.lastIndexOf(year) + year.length));
    void this.showWhenRead(this.clock.loadNextDirection(), () => {});
  }

  getHours(): string {
    return this.clock.now().format(TIME_MASK);
  }

  async marcacao(): Promise<void> {
    if (await this.clock.mark()) this.#service.setIsMark(true);
  }
}
