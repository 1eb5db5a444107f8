import { asText } from '@framework/values/texts';
import type { RestBalanceRecord, RestCreditRecord } from './event-records';

const KINDS = ['DL', 'IRCT', 'A', 'B', 'C', 'D', 'E'] as const;

/** The minutes of "HH:mm" or "-HH:mm". The hours may exceed 24. Any other text counts as 0. */
function minutesOf(duration: unknown): number {
  const [, sign, hours, minutes] = /^(-?)(\d+):(\d\d)/.exec(asText(duration)) ?? [];
  return (sign ? -1 : 1) * (Number(hours) * 60 + Number(minutes)) || 0;
}

function asHours(minutes: number): string {
  const parts = [Math.floor(Math.abs(minutes) / 60), Math.abs(minutes) % 60];
  return (minutes < 0 ? '-' : '') + parts.map((part) => String(part).padStart(2, '0')).join(':');
}

function totalWithParts(durations: unknown[], writePart: (minutes: number) => string): string {
  const lengths = durations.map(minutesOf);
  const parts = lengths.flatMap((length, at) =>
    length ? [`${KINDS[at]} - ${writePart(length)}`] : [],
  );
  return `${asHours(lengths.reduce((sum, length) => sum + length))}(${parts.join(' / ')})`;
}

/** "01:30(DL - 01:00 / IRCT - 00:30)" */
export function creditText(record: RestCreditRecord): string {
  return totalWithParts(
    KINDS.map((kind) => record[`CreditRest${kind}`]),
    asHours,
  );
}

/** "01:30(DL - 01:00 / IRCT - 30)": a part under an hour shows its minutes alone. */
export function balanceText(record: RestBalanceRecord): string {
  return totalWithParts(
    KINDS.map((kind) => record[`BALANCE_REST_${kind}`]),
    (minutes) => asHours(minutes).replace(/^(-?)00:/, '$1'),
  );
}
