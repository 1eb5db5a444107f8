import { inject, Injector, runInInjectionContext } from '@angular/core';
import type { Dayjs } from 'dayjs';
import { ownTexts } from '@core/config/own-texts';
import { GuidedTour } from '@core/tour/tour-step';
import type { CalendarExtraDetail } from '@framework/calendar/dialogs/event-detail';
import { asText } from '@framework/values/texts';
import type { EventActions } from './event-actions';
import type { EventAction, EventHost, OpenedEvent } from './event-host';
import type { RestCreditRecord } from './event-records';
import { creditText } from './rest-texts';

const KINDS_OF_EXTRA_WORK = ['IHT', 'BHRS', 'TRA'];
const WITH_ACTIONS = ['ABS', 'HOL', 'EXW', 'TSK', 'EXPTR', 'EXPENSES', 'DISPO'];

/** Loads the extra details of an event and its actions. Create it in an injection context. */
export class EventCore {
  readonly #injector = inject(Injector);
  readonly #tour = inject(GuidedTour);
  readonly #texts = ownTexts({
    pt: { rule: 'Regra', earned: 'Folga Adquirida', day: 'Data' },
    en: { rule: 'Rule', earned: 'Rest earned', day: 'Date' },
  });
  /** Events to treat as "EXW". They keep their own `type`, such as "TRA", for the filters. */
  readonly #asExtraWork = new WeakSet<OpenedEvent>();
  #actions?: EventActions;

  constructor(private readonly host: EventHost) {}

  detailOf(event: OpenedEvent): CalendarExtraDetail | Promise<CalendarExtraDetail> {
    const { type, status, businessData = {} } = event;
    const templates = this.host.templates();
    const isExtraWork = type === 'EXW' || this.#asExtraWork.has(event);
    if (isExtraWork && status === 'APR') return this.#restEarned(event);
    if (type === 'SCH') return { template: templates.scheduleMarks(), event };
    if (type === 'REST' && status === 'APR') return this.#restUsed(event);
    if (type === 'ABS' && businessData['canBeJustified'] === 'S' && status !== 'PEN') {
      return this.host.readers
        .getRejectedAbsents(asText(businessData['id']))
        .then((rejected) => ({ template: templates.absRejectedList(), event: rejected }));
    }
    if (type === 'EXPENSES') return { template: templates.expenseAmount(), event };
    if (type === 'DISPO') return { template: templates.dispoDetalhe(), event };
    if (status !== 'PEN') return [];
    return { template: templates.wfmStatus(), event: this.host.pendingLabel() };
  }

  actionsOf(
    event: OpenedEvent,
    exe: EventAction['exe'],
  ): EventAction[] | Promise<EventAction[]> | undefined {
    if (KINDS_OF_EXTRA_WORK.includes(asText(event.type))) this.#asExtraWork.add(event);
    const type = this.#asExtraWork.has(event) ? 'EXW' : asText(event.type);
    if (!WITH_ACTIONS.includes(type) || event.has_activity_queue === 'Y') return undefined;
    if (this.#tour.inProgress()) {
      const swap = { id: 'HOL_REPLACE', label: this.host.swapLabel(), action: '', exe };
      return type === 'HOL' ? [swap] : [];
    }
    const { status, businessData } = event;
    const read = this.host.readers.getEventActions(
      { type, status, businessData },
      this.host.employee(),
    );
    return Promise.all([read, this.actions()]).then(([records, actions]) =>
      records
        .map(({ ID, Label, Action }) => ({ id: asText(ID), label: Label, action: asText(Action) }))
        .filter(({ id }) => !id.endsWith('DOC'))
        .map((action) => ({ ...action, exe, isBusy: () => actions.isWaiting(event) })),
    );
  }

  /** The actions' code includes their dialogs, so it is only loaded if an event can have any. */
  async actions(): Promise<EventActions> {
    const file = await import('./event-actions');
    const create = () => new file.EventActions(this.host);
    return (this.#actions ??= runInInjectionContext(this.#injector, create));
  }

  async #restEarned({ businessData }: OpenedEvent): Promise<CalendarExtraDetail> {
    const rest = await this.host.readers.getRestByExtraWork(asText(businessData?.['id']));
    return rest ? [this.#row(this.#texts().rule, rest.CodRegra, rest)] : [];
  }

  async #restUsed(event: OpenedEvent): Promise<CalendarExtraDetail> {
    const moment = (day: Dayjs, hour: string) => day.format('YYYYMMDD') + hour.replace(':', '');
    const records = await this.host.readers.getRestByRestedUsed(
      moment(event.date, event.startHourF || '00:00'),
      moment(event.endDate, event.endHourF || '23:59'),
      this.host.employee(),
    );
    return records.map((rest) => this.#row(this.#texts().day, rest.DiaContexto, rest));
  }

  #row(label1: string, value: unknown, rest: RestCreditRecord): object[] {
    return [
      { label1, value1: asText(value) },
      { label2: this.#texts().earned, value2: creditText(rest) },
    ];
  }
}
