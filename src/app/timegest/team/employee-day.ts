import type { ServerRow } from '@core/http/read-reply';
import { asText } from '@framework/values/texts';
import { getEventClass, getEventCode, getEventDesc } from './consult-codes';
import { compactDay } from '../markings/server-day';
import { plansAvailability, type EventsConsultType } from './consult-records';
import type { DayEventEntry, EmployeeDayEvents } from './day-events';

/** What decides how a day looks, apart from its events. */
export interface ConsultView {
  type: EventsConsultType;
  mode: string;
  /** The codes in the menu of filters, and those of them that are switched on. */
  codes: readonly string[];
  switchedOn: ReadonlySet<string>;
  label(key: string): string;
}

/**
 * If a day has several events, the first of these codes decides how it looks. "SCH", the schedule,
 * counts only on a day off.
 */
const PRECEDENCE = ['ABS', 'HOL', 'TSK', 'REST', 'GFOSESS', 'SCH', 'EXPTR', 'EXW', 'EXPENSES'];
const CLASSED_IN_PUBLIC = ['HOL', 'ABS', 'TSK', 'EXPTR', 'GFOSESS', 'REST'];
const OWN_TYPE_IN_PLANNING = ['SCH', 'HOL', 'ABS', 'EXW'];

/** One day of one employee: which events it has, and how they look. */
export class EmployeeDay {
  constructor(
    private readonly events: EmployeeDayEvents | undefined,
    /** "YYYYMMDD" */
    readonly day: string,
    readonly view: ConsultView,
  ) {}

  entry(code: string): DayEventEntry | undefined {
    return this.events?.groups[getEventDesc(code)]?.[this.day];
  }

  /**
   * Whether the type is switched on and the day has such an event. A holiday that was swapped for
   * another day doesn't count.
   */
  has(code: string): boolean {
    if (!this.view.switchedOn.has(code) || !this.entry(code)) return false;
    return code !== 'HOL' || !this.#isListedIn('ReplaceDays');
  }

  isNoWork(): boolean {
    const schedule = this.entry('SCH');
    return !!schedule && !schedule['HE1'];
  }

  isResidual(): boolean {
    return this.#residualStatus() === 'R' && this.#isListedIn('ResidualDays');
  }

  isResidualOfNextYear(): boolean {
    return this.#residualStatus() === 'A';
  }

  isPending(code = this.decidingCode()): boolean {
    return this.entry(code)?.['Status'] === 'PEN';
  }

  isProcessing(code = this.decidingCode()): boolean {
    return this.entry(code)?.['has_activity_queue'] === 'Y';
  }

  hasMore(code = this.decidingCode()): boolean {
    return !!this.entry(code)?.nEvents;
  }

  /** The code that decides how the day looks, or "WORK" if there is none. */
  decidingCode(): string {
    const isThere = (code: string) => (code === 'SCH' ? this.isNoWork() : this.has(code));
    return PRECEDENCE.find(isThere) ?? 'WORK';
  }

  /** The code of the event that the day's marker shows. A day off without events shows a dash. */
  markerCode(): string | undefined {
    return PRECEDENCE.find((code) => code !== 'SCH' && this.has(code));
  }

  /** The number of types that are switched on and have an event on this day. */
  countEventTypes(): number {
    return Object.entries(this.events?.groups ?? {}).filter(
      ([group, days]) => days?.[this.day] && this.view.switchedOn.has(getEventCode(group)),
    ).length;
  }

  /** The CSS classes of the marker in the view of colleagues' events. */
  markerClasses(): string[] {
    const classes = {
      contains: this.view.switchedOn.has(this.decidingCode()),
      ...Object.fromEntries(CLASSED_IN_PUBLIC.map((code) => [getEventClass(code), this.has(code)])),
      [getEventClass('HOLRES')]: this.isResidual(),
      [getEventClass('HOLRESNY')]: this.isResidualOfNextYear(),
      pending: this.isPending(),
      processing: this.isProcessing(),
    };
    return Object.entries(classes).flatMap(([name, applies]) => (applies ? name : []));
  }

  /** The CSS class of a strip that has an event. `code` is the type of that event. */
  stripClass(code: string): string {
    const pending = this.view.type === 'GE' && this.isPending(code) ? '-pending' : '';
    if (this.isResidual()) return getEventClass('HOLRES') + pending;
    if (this.isResidualOfNextYear()) return getEventClass('HOLRESNY');
    const status = this.has('DISPO') ? asText(this.entry('DISPO')?.['StatusRec']) : '';
    if (/^[PCAEN]$/.test(status)) return getEventClass(`DISP${status}`);
    return getEventClass(code === 'ABS' ? this.#kindOfAbsence() : code) + pending;
  }

  /** The tooltip of the marker in the view of colleagues' events. */
  getEventTooltip(): string {
    const code = this.decidingCode();
    const entry = this.entry(code);
    if (!entry) return '';
    const isNamedHoliday = this.view.mode === 'Y' && asText(entry['Feriado']) === '8';
    const dayOff = isNamedHoliday ? asText(entry['Feriado_desc']) : '';
    const name = code === 'SCH' ? dayOff : this.nameOf(code);
    const period = `${asText(entry['DtStart'])} - ${asText(entry['DtEnd'])}`;
    const more = entry.nEvents ? this.view.label('multipleEvents') : '';
    return [name, name && period, more].filter(Boolean).join('\n');
  }

  getStripTooltip(code: string): string {
    const further = this.entry(code)?.nEvents;
    return this.nameOf(code) + (further ? `\n+${further}` : '');
  }

  nameOf(code: string): string {
    return this.view.label(getEventDesc(code));
  }

  /**
   * The records that a click on a strip opens, each with its `type`. In a manager's view, an empty
   * strip opens all events of the day whose types are switched on.
   */
  recordsBehind(pressed: string): (ServerRow & { type: string })[] {
    const { type, codes, switchedOn } = this.view;
    const instead = type === 'GE' ? codes : [];
    return (this.has(pressed) ? [pressed] : instead).flatMap((code) => {
      const entry = switchedOn.has(code) ? this.entry(code) : undefined;
      const isAvailability = plansAvailability(type) && !OWN_TYPE_IN_PLANNING.includes(code);
      const records = entry ? [entry, ...entry.others] : [];
      return records.map((record) => ({
        ...(code === 'ABS' && { absType: record['type'] }),
        ...record,
        type: isAvailability ? 'DISPO' : code,
      }));
    });
  }

  #residualStatus(): unknown {
    return this.has('HOL') && this.entry('HOL')?.['residualStatus'];
  }

  #isListedIn(list: 'ReplaceDays' | 'ResidualDays'): boolean {
    return [this.entry('HOL')?.[list]].flat().some((day) => day && compactDay(day) === this.day);
  }

  #kindOfAbsence(): string {
    const entry = this.entry('ABS');
    const furtherToJustify = entry?.others.some((other) =>
      ['S', 'Y'].includes(asText(other['canBeJustified'])),
    );
    if (entry?.['canBeJustified'] !== 'N' || furtherToJustify) return 'ABSJ';
    return entry['paid'] === 'R' || entry['paid'] === 'N' ? `ABS${entry['paid']}` : 'ABS';
  }
}
