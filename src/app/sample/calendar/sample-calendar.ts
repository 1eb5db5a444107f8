import {
  Component,
  computed,
  DestroyRef,
  inject,
  signal,
  viewChild,
  type TemplateRef,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatCheckbox } from '@angular/material/checkbox';
import dayjs from 'dayjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { KelNgCalendar } from '@framework/calendar/calendar';
import { KelNgCalendarService } from '@framework/calendar/calendar-service';
import type {
  CalendarEventAction,
  CalendarExtraDetail,
} from '@framework/calendar/dialogs/event-detail';
import type {
  CalendarEventInput,
  KelNgCalendarEvent,
} from '@framework/calendar/state/calendar-event';
import type {
  CalendarSelection,
  CalendarSelectionItem,
} from '@framework/calendar/state/calendar-selection';
import { manyEvents } from './many-events';
import { sampleEvents, sampleFilters, sampleRestDays } from './sample-events';

const TEXTS = {
  pt: {
    language: 'pt' as 'pt' | 'en',
    holidays: 'Feriados',
    queued: 'em fila',
    weekOnly: 'Só a semana',
    ownDetail: 'Detalhe próprio',
    ownClick: 'Clique próprio',
    events: 'eventos',
    selected: 'Selecionado',
    chosen: 'Escolhido',
    choose: 'Escolher',
    remove: 'Anular',
    type: 'Tipo',
    days: 'Dias',
  },
  en: {
    language: 'en' as const,
    holidays: 'Public holidays',
    queued: 'queued',
    weekOnly: 'The week alone',
    ownDetail: 'Own detail',
    ownClick: 'Own click',
    events: 'events',
    selected: 'Selected',
    chosen: 'Chosen',
    choose: 'Choose',
    remove: 'Withdraw',
    type: 'Type',
    days: 'Days',
  },
};

/** The calendar with sample events in every style, and with inputs that no other screen uses. */
@Component({
  selector: 'app-sample-calendar',
  imports: [KelNgCalendar, MatButton, MatCheckbox],
  templateUrl: './sample-calendar.html',
  styles: `
    .switches {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 0 var(--kel-space-2);
    }

    output {
      display: block;
      min-height: 20px;
      margin: 0 var(--kel-space-3) var(--kel-space-2);
    }
  `,
})
export class SampleCalendar {
  readonly #calendar = inject(KelNgCalendarService);
  private readonly withdrawal = viewChild.required<TemplateRef<unknown>>('withdrawal');

  protected readonly texts = ownTexts(TEXTS);
  protected readonly filters = computed(() => sampleFilters(this.texts().language));
  protected readonly isApp = inject(ConfigService).isAppMobile();
  protected readonly counts = [500, 5000, 50_000];
  protected readonly weekOnly = signal(false);
  protected readonly ownDetail = signal(false);
  protected readonly ownClick = signal(false);
  protected readonly lastCall = signal('');
  #events = sampleEvents(this.texts().language);

  constructor() {
    const { holidays, queued } = this.texts();
    this.#calendar.setCalendarOptions({
      labelFilterFreeDay: holidays,
      eventDetailQueueLabel: queued,
    });
    this.#show(this.#events);
    inject(DestroyRef).onDestroy(() => this.#calendar.resetAllEvents());
  }

  tellSelection(selection: CalendarSelection): void {
    const write = ({ day, hour = '' }: CalendarSelectionItem) =>
      `${day.date.format('DD/MM')} ${hour}`.trim();
    const ranges = selection.map((range) => range.map(write).join(' - '));
    this.lastCall.set(`${this.texts().selected}: ${ranges.join('; ')}`);
  }

  tellEvent({ description, thisDayDate }: KelNgCalendarEvent): void {
    this.lastCall.set(`${this.texts().chosen}: ${description}, ${thisDayDate.format('DD/MM')}`);
  }

  async actionsOf(): Promise<CalendarEventAction[]> {
    return [
      {
        id: 'CHOOSE',
        label: this.texts().choose,
        action: '',
        exe: (event) => this.tellEvent(event),
      },
    ];
  }

  extraOf(event: KelNgCalendarEvent): CalendarExtraDetail {
    if (event.class.includes('pending')) return { template: this.withdrawal(), event };
    const { type, days } = this.texts();
    return [
      [
        { label: type, value: event.type },
        { label: days, value: event.nDays },
      ],
    ];
  }

  /** The events are all there already: a new period needs only its rest days. */
  protected reload(): void {
    const [first, last] = [this.#calendar.getStartDate(), this.#calendar.getEndDate()];
    this.#calendar.setNoWorkDays(sampleRestDays(first, last, this.texts().language));
    this.#calendar.setWorkDays([]);
    this.#calendar.refreshCalendarData();
  }

  protected withdraw(key: unknown): void {
    if (key) this.#show(this.#events.filter((event) => event.key !== key));
  }

  protected showWeekOnly(weekOnly: boolean): void {
    this.weekOnly.set(weekOnly);
    this.#calendar.setMode(weekOnly ? 'W' : 'M');
    this.reload();
  }

  protected showMany(count: number): void {
    this.#show(
      manyEvents(count, this.#calendar.getCalendar().year).map(
        ({ title, type, css, first, last }) => ({
          key: title,
          description: title,
          type,
          class: css,
          date: dayjs(first),
          endDate: dayjs(last),
        }),
      ),
    );
    this.lastCall.set(`${count} ${this.texts().events}`);
  }

  #show(events: CalendarEventInput[]): void {
    this.#events = events;
    this.#calendar.clearEvents();
    for (const event of events) this.#calendar.addEvent(event);
    this.reload();
  }
}
