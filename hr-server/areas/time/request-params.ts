import type { Attachment } from '../../approvals';
import { Envelope, inLanguage, refuse, type Call, type FormRow } from '../../route';
import { dayNumber, readDay, readHour } from './days';
import type { TimeRecord } from './time-records';

// Shared by the procedures for time requests. They check all rows before they store the first one,
// so that nothing is stored of a refused request.

export type Period = Pick<TimeRecord, 'start' | 'end' | 'hourStart' | 'hourEnd'>;

const LONGEST_DAYS = 366;

export function requestRows(call: Call, firstName: string): FormRow[] {
  const rows = call.rows(firstName);
  if (rows.length) return rows;
  throw refuse(call, 'O pedido está vazio.', 'The request is empty.');
}

/** `names`: the parameters for the first day, the last day and, optionally, the two hours. */
export function readPeriod(call: Call, row: FormRow, ...names: string[]): Period {
  const [first, last, from = '', to = ''] = names.map((name) => row.param(name));
  const [start, end] = [readDay(call, first), readDay(call, last)];
  if (end < start) {
    throw refuse(
      call,
      'O fim não pode ser antes do início.',
      'The end cannot be before the start.',
    );
  }
  if (dayNumber(end) - dayNumber(start) >= LONGEST_DAYS) {
    throw refuse(call, 'Um período não pode passar de um ano.', 'A period cannot exceed a year.');
  }
  if (!from && !to) return { start, end, hourStart: '', hourEnd: '' };
  if (!from || !to) {
    throw refuse(call, 'Indique a hora de início e a de fim.', 'Give the start and the end time.');
  }
  return { start, end, hourStart: readHour(call, from), hourEnd: readHour(call, to) };
}

export function overlap(a: Period, b: Period): boolean {
  const from = ({ start, hourStart }: Period) => start + hourStart;
  // Take 24:00 for whole days, and for a period of one day that goes on past midnight.
  const to = ({ start, end, hourStart, hourEnd }: Period) =>
    end + (hourEnd && (end > start || hourEnd > hourStart) ? hourEnd : '24:00');
  return from(a) < to(b) && from(b) < to(a);
}

/** Refuses periods that overlap one another, or one of `taken`. */
export function requireFree(call: Call, asked: Period[], taken: Period[]): void {
  const clash = asked.find((one, index) =>
    [...taken, ...asked.slice(0, index)].some((other) => overlap(one, other)),
  );
  if (!clash) return;
  throw refuse(
    call,
    `O período que começa em ${clash.start} sobrepõe-se a outro já marcado.`,
    `The period that starts on ${clash.start} overlaps another that is already booked.`,
  );
}

/** Returns the entry that was found in a list, or refuses if there is none. */
export function requireFound<T>(call: Call, found: T | undefined, pt: string, en: string): T {
  if (found) return found;
  throw refuse(call, `Escolha ${pt} da lista.`, `Choose ${en} from the list.`);
}

export const documentsOf = (row: FormRow, descriptionName: string): Attachment[] =>
  row.files('parr_doc').map((file) => ({ ...file, description: row.param(descriptionName) }));

export const registered = (call: Call, [first]: { id: number }[]) =>
  new Envelope(
    1,
    [
      inLanguage(
        call,
        'Pedido enviado. Fica por aprovar.',
        'Request sent. It now awaits approval.',
      ),
    ],
    String(first.id),
  );

/** Whether one of the texts contains `search`, ignoring case and accents. */
export const matches = (search: string, ...texts: string[]) =>
  texts.some((text) => folded(text).includes(folded(search)));

const folded = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().trim();
