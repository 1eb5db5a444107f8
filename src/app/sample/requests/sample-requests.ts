import { Component, inject, viewChild, type TemplateRef } from '@angular/core';
import { MatButton } from '@angular/material/button';
import dayjs, { type Dayjs } from 'dayjs';
import { firstValueFrom } from 'rxjs';
import { recordsOf } from '@app/timegest/events/event-records';
import { TimegestEventsService } from '@app/timegest/events/events-service';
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
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ViewBase } from '@framework/screens/bases/view-base';

/** Three evenings ten weeks from now, when the sample data has hardly any events. */
function threeEvenings(): CalendarSelection {
  const monday = dayjs().add(10, 'week').day(1);
  const cell = (day: Dayjs, hour: string) =>
    ({ day: { date: utcDate(dayOf(day)) }, hour }) as CalendarSelectionItem;
  return [0, 2, 4]
    .map((after) => monday.add(after, 'day'))
    .map((day) => [cell(day, '18:00'), cell(day, '19:00')]);
}

/** Opens each request form for three periods, and some other dialogs of the time area. */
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
        <button matButton (click)="addAvailability()">{{ texts().availability }}</button>
        <button matButton (click)="showToday()">{{ texts().today }}</button>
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
  readonly #events = inject(TimegestEventsService);
  readonly #colleagues = inject(KelColaboradorService);
  private readonly templates = viewChild.required(RequestTemplates);

  protected readonly kinds = REQUEST_KINDS;
  protected readonly texts = ownTexts({
    pt: {
      periods: 'Um pedido para três períodos',
      others: 'Outras janelas',
      availability: 'Registar disponibilidade',
      today: 'Eventos de hoje',
      pick: 'Escolher o tipo de pedido',
    },
    en: {
      periods: 'One request for three periods',
      others: 'Other dialogs',
      availability: 'Record availability',
      today: 'Today’s events',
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

  protected addAvailability(): void {
    this.#events.openAddDialog(dayjs(), dayjs(), this, 'T');
  }

  protected async showToday(): Promise<void> {
    const [employee, today] = [this.#colleagues.getSelectedOrOwn(), dayjs()];
    const read = this.#events
      .getEnabledEvents()
      .then(() => firstValueFrom(this.#events.getEventos(employee)));
    const reply = await this.unlessOvertaken(read.catch(nothingIfUnread));
    if (!reply) return;
    const records = recordsOf(reply).filter(
      ({ dayDate, endDate }) => !today.isBefore(dayDate, 'day') && !today.isAfter(endDate, 'day'),
    );
    this.#events.openEventsDialog(records, today.format('YYYYMMDD'), employee, this);
  }
}
