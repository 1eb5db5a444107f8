import { asRows } from '@core/http/read-reply';
import { asText } from '@framework/values/texts';

export interface DayPeriod {
  DtStart?: string;
  DtEnd?: string;
  Duration?: string;
  /** Hours, with a decimal comma. */
  DurationDec?: string | number;
}

/** Each of the `keys` in `KINDS` contains a list of `DayPeriod`, or a single one. */
export type DayResume = Record<string, unknown>;

/**
 * The order matters: periods that start at the same time are shown in this order. A period's `type`
 * is the index of its kind, and its `section` the place of its key, counted from 1.
 */
const KINDS = [
  { colour: 'absence', legend: 'Ausencia', keys: ['Absent1', 'Absent2'] },
  { colour: 'overtime', legend: 'HorasExtra', keys: ['Overtime1', 'Overtime2', 'Overtime3'] },
  { colour: 'worked', legend: 'Realizado', keys: ['TimeWorked1Detail', 'TimeWorked2Detail'] },
  { colour: 'meal', legend: 'Refeicao', keys: ['TimeWorkedMealDetail'] },
  {
    colour: 'extra-work',
    legend: 'TrabSuplementar',
    keys: [1, 2, 3].map((section) => `TimeWorkedExtrawork${section}Detail`),
  },
];

export interface DaySegment {
  label: string;
  duration: string;
  colour: string;
  legendKey: string;
  data: [hours: number];
  period: string;
  type: number;
  section: number;
}

const hourIn = (moment: unknown) => /\d\d:\d\d/.exec(asText(moment))?.[0] ?? '';
const digitsOf = ({ period }: DaySegment) => period.replace(/\D/g, '');

/** The periods of a day, the earliest first. */
export function segmentsOf(
  resume: DayResume,
  describe: (from: string, to: string, duration: string) => string,
): DaySegment[] {
  return KINDS.flatMap(({ colour, legend, keys }, type) =>
    keys.flatMap((key, index) =>
      (asRows<DayPeriod>(resume[key]) ?? []).map(
        ({ DtStart, DtEnd, Duration, DurationDec }): DaySegment => ({
          label: describe(hourIn(DtStart), hourIn(DtEnd), asText(Duration)),
          duration: asText(Duration),
          colour: `var(--kel-period-${colour})`,
          legendKey: `labelEcra2Chart1${legend}`,
          data: [Number(asText(DurationDec).replace(',', '.')) || 0],
          period: asText(DtStart),
          type,
          section: index + 1,
        }),
      ),
    ),
  ).sort((a, b) => digitsOf(a).localeCompare(digitsOf(b)));
}
