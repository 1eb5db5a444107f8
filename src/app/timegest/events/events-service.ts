import { inject, Injectable, isSignal, type Signal } from '@angular/core';
import { MatDialog, type MatDialogRef } from '@angular/material/dialog';
import { ConfigService } from '@core/config/config-service';
import { ReadFailure } from '@core/http/read-failure';
import { injectDialog } from '@core/inject-dialog';
import type { TimeEventTypeFilter } from '@framework/calendar/calendar';
import { EventDetail } from '@framework/calendar/dialogs/event-detail';
import { EventList } from '@framework/calendar/dialogs/event-list';
import { dayOfKey, localDate } from '@framework/calendar/state/days';
import {
  EVENTS_PARAMETER,
  KelNgParametersService,
} from '@framework/lookups/domains/parameters-service';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { ISO_MASK } from '@framework/values/date-formats';
import type { ViewConfig } from '@framework/view-config/view-config';
import { AvailabilityForm, AvailabilityRecord } from '../availability/availability-records';
import { formatDay } from '../markings/server-day';
import { buildEvent, extraWorkKind, type TimeEvent } from './build-event';
import { cutEventCodes, filterOf } from './event-codes';
import { EventCore } from './event-core';
import type { EventAction, OpenedEvent } from './event-host';
import type { RestCreditRecord, TimeEventRecord } from './event-records';
import type { EventTemplates } from './event-templates';
import { injectEventTexts } from './event-texts';
import { creditText } from './rest-texts';
import { TimeReaders } from './time-readers';

/** The screen that opens a dialog. */
export interface EventsDialogContext {
  getLabel(key: string): string | false;
  viewConfig?: ViewConfig | Signal<ViewConfig | undefined>;
  /** The employee's name. Without it, forms only show the number of someone who isn't selected. */
  nameOf?(employee: string): string;
}

interface TemplateOwner {
  templates(): EventTemplates;
}

/** Reads one employee's time data, and opens the dialogs for their events. */
@Injectable()
export class TimegestEventsService extends TimeReaders {
  readonly #parameters = inject(KelNgParametersService);
  readonly #config = inject(ConfigService);
  readonly #allDialogs = inject(MatDialog);
  readonly #dialogs = injectDialog();
  readonly #texts = injectEventTexts();
  readonly #core = new EventCore({
    readers: this,
    employee: () => this.#employee,
    nameOf: (employee) => this.#context?.nameOf?.(employee),
    templates: () => this.#templates(),
    viewConfig: () => this.#viewConfig(),
    pendingLabel: () => this.#label('labelPending'),
    swapLabel: () => this.#label('labelReplaceHoliday'),
    close: (result) => this.#closeWith(result),
  });

  #host?: TemplateOwner;
  #context?: EventsDialogContext;
  #employee = '';
  #eventsDialog?: MatDialogRef<unknown>;

  setSelf(host: TemplateOwner): void {
    this.#host = host;
  }

  /** Reads which kinds of event the organisation uses. `getEventos` then only requests those. */
  async getEnabledEvents(): Promise<string> {
    const value = await this.#parameters.readParameter(EVENTS_PARAMETER);
    if (value === undefined) throw new ReadFailure(`${EVENTS_PARAMETER} could not be read`);
    return (this.enabledEvents = value);
  }

  async getEventTypes(viewConfig?: ViewConfig): Promise<TimeEventTypeFilter[]> {
    const labelOf = (key: string) => viewConfig?.view[key]?.label ?? '';
    return cutEventCodes(await this.getEnabledEvents()).map((code) => filterOf(code, labelOf));
  }

  buildTimegestEvents(record: TimeEventRecord, employee: string | number): TimeEvent {
    const [pending, processing] = [this.#label('labelPending'), this.#label('labelProcessing')];
    return buildEvent(record, employee, { ...this.#texts(), pending, processing });
  }

  /**
   * Opens a dialog with the events of one day, "YYYYMMDD". If it closes with a result, the caller
   * must load the events again.
   */
  openEventsDialog(
    records: TimeEventRecord[],
    day: string,
    employee: string | number,
    context: EventsDialogContext,
  ): MatDialogRef<unknown> {
    this.#employee = String(employee);
    this.#context = context;
    const events = records.map((record) => this.buildTimegestEvents(record, employee));
    const date = localDate(dayOfKey(day)).locale(this.#config.getLanguage());
    const data = {
      day: { events, nameFull: date.format('dddd'), number: date.format('DD'), date },
      context: this,
      extraDetail: 'setDetalheEventos',
      eventActionsClick: 'setEventActions',
      event: events[0],
    };
    const dialog = events.length === 1 ? EventDetail : EventList;
    return (this.#eventsDialog = this.#dialogs.open<unknown>(dialog, { data }));
  }

  /**
   * Opens the form for new availability: for extra work if `type` is "T", and otherwise for the
   * on-call roster.
   */
  openAddDialog(
    start: unknown,
    end: unknown,
    context: EventsDialogContext,
    type: string,
  ): MatDialogRef<unknown> {
    this.#context = context;
    const [first, last] = [start, end].map((day) => formatDay(day, ISO_MASK));
    const data = {
      type,
      mode: 'ADD',
      viewConfig: this.#viewConfig(),
      viewName: type === 'T' ? 'FenwaGestaoTempo_PlanTrabSForm' : 'FenwaGestaoTempo_PlaEscPForm',
      template: this.#templates().addDispRecord(),
      content: new AvailabilityForm(new AvailabilityRecord('', first, last)),
    };
    const settings = { autoFocus: false, maxWidth: '90vw', data };
    return this.#dialogs.open<unknown>(GenericFormDialogComponent, settings);
  }

  setDetalheEventos(event: OpenedEvent) {
    return this.#core.detailOf(event);
  }

  setEventActions(event: OpenedEvent) {
    return this.#core.actionsOf(event, (...chosen) => this.openActionDialog(...chosen));
  }

  async openActionDialog(event: OpenedEvent, action: EventAction): Promise<void> {
    await (await this.#core.actions()).run(event, action);
  }

  #templates(): EventTemplates {
    if (!this.#host) throw new Error('The dialogs of time events open only inside app-timegest.');
    return this.#host.templates();
  }

  #label(key: string): string {
    return this.#context?.getLabel(key) || '';
  }

  #viewConfig(): ViewConfig | undefined {
    const view = this.#context?.viewConfig;
    return isSignal(view) ? view() : view;
  }

  /**
   * Closes all dialogs, since an event's details may be open over the list of events. Only
   * `#eventsDialog` gets the result.
   */
  #closeWith(result: unknown): void {
    for (const dialog of [...this.#allDialogs.openDialogs].reverse()) {
      dialog.close(dialog === this.#eventsDialog ? result : undefined);
    }
  }

  // Public API: organisations' own screens use these.

  getExtraworkType(letter: unknown): string {
    return this.#texts().extraWork[extraWorkKind(letter).ref];
  }

  getCredit(record: RestCreditRecord): string {
    return creditText(record);
  }
}
