import type { Dayjs } from 'dayjs';
import type { CalendarEventInput } from '@framework/calendar/state/calendar-event';
import { minuteOfDay, timeAt } from '@framework/calendar/state/days';
import { asText } from '@framework/values/texts';
import { EVENT_CODES } from './event-codes';
import { eventDay, type TimeEventRecord } from './event-records';

/** The texts of an event that its record doesn't contain. */
export interface EventTexts {
  holiday: string;
  travel: string;
  rest: string;
  extraWorkAvailability: string;
  rosterAvailability: string;
  extraWork: Record<ExtraWorkType, string>;
  rejected: string;
  pending: string;
  processing: string;
}

/** An event with extra fields, so that dialogs can show it without a calendar grid too. */
export interface TimeEvent extends CalendarEventInput {
  description: string;
  class: string;
  cssClass: string;
  startHour?: Dayjs;
  endHour?: Dayjs;
  startHourF?: string;
  endHourF?: string;
  businessData?: Record<string, unknown>;
  noWorkDays: boolean;
  residualStatus?: string;
  canBeJustified?: string;
  paid?: string;
  xwType?: string;
  getEventCss(): string;
}

type Own = Partial<TimeEvent>;
type ExtraWorkType = 'IHT' | 'BHRS' | 'TRA' | 'EXW';

const { IHT, BHR, TRA, EXW } = EVENT_CODES;
const EXTRA_WORK = new Map<unknown, { ref: ExtraWorkType; class: string }>([
  ['I', IHT],
  ['B', BHR],
  ['V', TRA],
]);
const ABSENCE_CLASSES = new Map([
  ['R', 'absence-paid'],
  ['N', 'absence-notpaid'],
]);
const HOLIDAY_CLASSES = new Map([
  ['R', 'holiday-residual'],
  ['A', 'holiday-residual-nextyear'],
]);
const AVAILABILITY_CLASSES = new Map([
  ['P', 'disp-planeado'],
  ['E', 'disp-em-aut'],
  ['A', 'disp-autorizado'],
  ['N', 'disp-recusado'],
  ['C', 'disp-criado'],
]);

export const extraWorkKind = (letter: unknown) => EXTRA_WORK.get(letter) ?? EXW;

export function buildEvent(
  record: TimeEventRecord,
  employee: string | number,
  texts: EventTexts,
): TimeEvent {
  const own = ownFields(record, employee, texts);
  const marks = stateMarks(record, texts);
  const css = asText(own.class) + marks.map(([mark]) => ` ${mark}`).join('');
  const type = own.type ?? record.type;
  return {
    date: record.dayDate ?? eventDay(record.DtStart),
    endDate: record.endDate ?? eventDay(record.DtEnd),
    ...(record.type !== 'HOL' && hoursOf(record)),
    ...own,
    description: asText(own.description),
    shortDescription: asText(own.shortDescription),
    type,
    class: css,
    cssClass: css,
    tooltip: marks.at(-1)?.[1] ?? '',
    noWorkDays: type === 'EXW' || type === 'TSK',
    status: record.Status,
    has_activity_queue: record.has_activity_queue,
    style: {},
    getEventCss: () => css,
  };
}

/**
 * The events that one record adds to the personal calendar. Their order matters: if several events
 * with the same key fall on one day, the calendar keeps only the first.
 */
export function gridEvents(
  record: TimeEventRecord,
  employee: string,
  texts: EventTexts,
): CalendarEventInput[] {
  const event = buildEvent(record, employee, texts);
  switch (record.type) {
    case 'SCH': {
      const style = record.Color ? { 'background-color': record.Color } : undefined;
      return asText(record['CodHorDiario']) ? [{ ...event, style }] : [];
    }
    case 'EXPENSES':
      return [{ ...event, businessData: { ...event.businessData, Amount: record['Value'] } }];
    case 'HOL':
      return holidayDays(record, { ...event, description: texts.holiday }, texts);
    default:
      return [event];
  }
}

function holidayDays(record: TimeEventRecord, holiday: TimeEvent, texts: EventTexts) {
  const on = (days: string[] | string | undefined, looks: Own) =>
    [days || []]
      .flat()
      .map(eventDay)
      .map((date) => ({ ...holiday, date, endDate: date, tooltip: '', ...looks }));
  const residual =
    record.Status === 'PEN'
      ? { class: 'holiday-residual pending', tooltip: texts.pending }
      : { class: 'holiday-residual' };
  return [
    // These events hide the holiday on the days that were swapped: a day keeps only the first event
    // with the same key, and an event without a type doesn't show.
    ...on(record.ReplaceDays, { type: '', description: '', class: '' }),
    ...on(record.ResidualDays, residual),
    record.ResidualDays ? { ...holiday, class: holiday.class.replace(/^\S+/, 'holiday') } : holiday,
  ];
}

function hoursOf({ HourStart, HourEnd }: TimeEventRecord): Own {
  const [startHourF, endHourF] = [asText(HourStart), asText(HourEnd)];
  const [startHour, endHour] = [startHourF, endHourF]
    .map(minuteOfDay)
    .map((minute) => (minute === undefined ? undefined : timeAt(minute)));
  return { startHour, endHour, startHourF, endHourF };
}

function stateMarks(record: TimeEventRecord, texts: EventTexts): [css: string, tooltip: string][] {
  const isPending = record.Status === 'PEN';
  const isRequest = record.type !== 'SCH';
  const applies = {
    rejected: record.canBeJustified === 'S' && record.rejected_lines === 'Y' && !isPending,
    pending: isRequest && isPending,
    processing: isRequest && record.has_activity_queue === 'Y',
  };
  return (['rejected', 'pending', 'processing'] as const)
    .filter((mark) => applies[mark])
    .map((mark) => [mark, texts[mark]]);
}

function ownFields(record: TimeEventRecord, employee: string | number, texts: EventTexts): Own {
  const { type = '', ID: id, wfm_ins_mdl_id, Status } = record;
  const businessData = { id, wfm_ins_mdl_id, Status };
  const usual = { key: type + asText(id), businessData };
  switch (type) {
    case 'ABS': {
      const { canBeJustified, paid, absType: tipo, AbsentCode: codigo } = record;
      const isFullDay = record.Unit === 'C' || record.Unit === 'U';
      const justified = ABSENCE_CLASSES.get(asText(paid)) ?? 'absence';
      return {
        ...usual,
        description: record.Description,
        class: canBeJustified === 'N' ? justified : 'absence-unjustified',
        businessData: { ...businessData, tipo, codigo, canBeJustified, paid, isFullDay },
        canBeJustified,
        paid,
      };
    }
    case 'HOL': {
      const { residualStatus } = record;
      const isTransition = !!asText(record['absParamId']);
      const residual = !record.ResidualDays && HOLIDAY_CLASSES.get(asText(residualStatus));
      return {
        ...usual,
        description: isTransition ? record.absParamMsg : texts.holiday,
        class: isTransition && !record.ResidualDays ? 'transition' : residual || 'holiday',
        businessData: { ...businessData, replaceDate: record.ReplaceDays },
        residualStatus,
      };
    }
    case 'EXPTR':
      return {
        ...usual,
        description: `${asText(record.DepartureLocal)} - ${asText(record.DestianationLocal)}`,
        shortDescription: record.Reference || texts.travel,
        class: EVENT_CODES.EXPTR.class,
      };
    case 'GFOSESS':
      return {
        ...usual,
        description: record.SessionName,
        shortDescription: record.ActionName,
        class: EVENT_CODES.GFOSESS.class,
      };
    case 'EXPENSES':
      return {
        key: type + asText(record['Id']),
        description: record.ItemDesc,
        shortDescription: record.Obs,
        class: EVENT_CODES.EXPENSES.class,
        businessData: {
          id: record['Id'],
          wfm_ins_mdl_id: record['WFM_INS_MDL_ID'],
          Status,
          Amount: asText(record['Value']).replaceAll(',', '.'),
          Currency: record.CurrencyCode,
          PaymentType: record.expHeaderPaymentTypeName,
        },
      };
    case 'TSK':
      return { ...usual, description: record.Description, class: EVENT_CODES.TSK.class };
    case 'REST':
      return { key: usual.key, description: texts.rest, class: EVENT_CODES.REST.class };
    case 'SCH':
      return {
        key: type,
        description: `${asText(record['CodHorDiario'])} - ${asText(record.Description)}`,
        class: EVENT_CODES.SCH.class,
        businessData: scheduleData(record, employee),
      };
    case 'DISPO': {
      const { StatusRecDesc: StatusRec, Rejeitado, RegraType: Regra, VHours } = record;
      return {
        ...usual,
        description:
          record.RegraCode === 'T' ? texts.extraWorkAvailability : texts.rosterAvailability,
        shortDescription: record.obs,
        class: AVAILABILITY_CLASSES.get(asText(record.StatusRec)) ?? EVENT_CODES.DISPO.class,
        businessData: { ...businessData, StatusRec, Rejeitado, Regra, VHours },
      };
    }
    // On the screens about a group of employees, a record can have any of these types. In the
    // personal calendar, all records of extra work have the type "EXW".
    case 'IHT':
    case 'BHR':
    case 'TRA':
    case 'EXW': {
      const { ref, class: css } = type === 'EXW' ? extraWorkKind(record.Type) : EVENT_CODES[type];
      const description = texts.extraWork[ref];
      const key = `EXW${asText(id)}`;
      return { ...usual, key, type: ref, description, class: css, xwType: record.Type };
    }
    default:
      return {};
  }
}

/**
 * The server may write `nrMarcacoes` with a small "n". The schedule's details read `NrMarcacoes`,
 * and send it when the user changes the schedule.
 */
function scheduleData(record: TimeEventRecord, employee: string | number) {
  const marks = record['nrMarcacoes'] ?? record['NrMarcacoes'];
  const marksMax = record['nrMarcacoesMax'] ?? record['NrMarcacoesMax'];
  return {
    ...record,
    Cod: record['CodHorDiario'],
    nrMarcacoes: marks,
    nrMarcacoesMax: marksMax,
    NrMarcacoes: marks,
    NrMarcacoesMax: marksMax,
    User: employee,
    DataIni: eventDay(record.DtStart).format('YYYYMMDD'),
    DataFim: eventDay(record.DtEnd).format('YYYYMMDD'),
  };
}
