import { Component, inject, viewChild, type TemplateRef } from '@angular/core';
import { MatButton } from '@angular/material/button';
import dayjs, { type Dayjs } from 'dayjs';
import { AbsenceRequestItem } from '@app/timegest/requests/absences/absence-request';
import { HolidaySwapForm } from '@app/timegest/requests/holidays/holiday-requests';
import { HolidaysService } from '@app/timegest/requests/holidays/holidays-service';
import { CALENDAR_VIEW, injectRequestDialogs } from '@app/timegest/requests/request-dialogs';
import { REQUEST_KINDS } from '@app/timegest/requests/request-kinds';
import { RequestTemplates } from '@app/timegest/requests/request-templates';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import type {
  CalendarSelection,
  CalendarSelectionItem,
} from '@framework/calendar/state/calendar-selection';
import { dayOf, utcDate } from '@framework/calendar/state/days';
import { ViewBase } from '@framework/screens/bases/view-base';

/** Monday, Wednesday and Friday of a week in which the sample data has nothing booked. */
function threeEvenings(): CalendarSelection {
  const monday = dayjs().add(10, 'week').day(1);
  const cell = (day: Dayjs, hour: string) =>
    ({ day: { date: utcDate(dayOf(day)) }, hour }) as CalendarSelectionItem;
  return [0, 2, 4]
    .map((after) => monday.add(after, 'day'))
    .map((day) => [cell(day, '18:00'), cell(day, '19:00')]);
}

/** Opens each request form on three periods, and the dialogs that an event of the calendar opens. */
@Component({
  selector: 'app-sample-requests',
  imports: [KelNgUiPreloader, MatButton, RequestTemplates],
  template: `
    <request-templates #requests />
    @if (loaded()) {
      <section class="kel-card">
        <h2>{{ texts().periods }}</h2>
        @for (kind of kinds; track kind[0]) {
          <button matButton (click)="ask(requests[kind[1]]())">{{ labelText(kind[0]) }}</button>
        }
      </section>
      <section class="kel-card">
        <h2>{{ texts().others }}</h2>
        <button matButton (click)="justify()">{{ texts().justify }}</button>
        <button matButton (click)="swap()">{{ texts().swap }}</button>
        <button matButton (click)="pick()">{{ texts().pick }}</button>
      </section>
    } @else {
      <kel-ng-ui-preloader />
    }
  `,
  styles: `
    section {
      margin-bottom: var(--kel-card-gap);
    }

    h2 {
      margin: 0 0 var(--kel-space-2);
      font: var(--mat-sys-title-medium);
    }
  `,
})
export class SampleRequests extends ViewBase {
  readonly #dialogs = injectRequestDialogs();
  readonly #holidays = inject(HolidaysService);
  private readonly templates = viewChild.required(RequestTemplates);

  protected readonly kinds = REQUEST_KINDS;
  protected readonly texts = ownTexts({
    pt: {
      periods: 'Um pedido para três períodos',
      others: 'Outras janelas',
      justify: 'Justificar uma ausência',
      swap: 'Substituir dias de férias',
      pick: 'Escolher o tipo de pedido',
    },
    en: {
      periods: 'One request for three periods',
      others: 'Other dialogs',
      justify: 'Justify an absence',
      swap: 'Swap holiday days',
      pick: 'Choose the kind of request',
    },
  });

  constructor() {
    super();
    this.viewName.set(CALENDAR_VIEW);
  }

  protected ask(template: TemplateRef<unknown>, days = threeEvenings()): void {
    void this.#dialogs.request(template, days, this.viewConfig());
  }

  protected pick(): void {
    this.ask(this.templates().addEvents(), []);
  }

  /** The sample data's absence without a reason lies six work days back. */
  protected justify(): void {
    const [dataInicio, dataFim] = [15, 7].map((back) => dayjs().subtract(back, 'day'));
    const card = new AbsenceRequestItem({ dataInicio, dataFim });
    void this.#dialogs.justify(this.templates().addAbsence(), card, 'sample', this.viewConfig());
  }

  /** The user's next days of holiday. */
  protected async swap(): Promise<void> {
    const next = await this.#holidays.chgHolidaysAbsJson().catch(nothingIfUnread);
    if (!next) return;
    const days = next.Holidays.slice(0, 5).map(({ DT_START }) => DT_START);
    const swap = new HolidaySwapForm({ dataIniHol: days[0], dataFimHol: days.at(-1) });
    void this.#dialogs.swapHolidays(this.templates().changeHolidayForm(), swap);
  }
}
