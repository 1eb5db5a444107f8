import dayjs from 'dayjs';
import type { ServerRow } from '@core/http/read-reply';
import { recordWith, toDate } from '@framework/records/record-fields';
import { asText } from '@framework/values/texts';
import { RecordList } from '../bases/record-list';

const YEAR_FIRST = /^(?:\d\d|\d{4})[.-](\d\d?[.-]\d\d?)(?!\d)/;
const LEAP_YEAR = 2000;

/**
 * The next birthday, which may be today. Only the month and day of `born` count. 29 February
 * becomes the 28th in a year without it.
 */
export function nextBirthday(born: unknown, today = dayjs()): Date | undefined {
  const monthAndDay = YEAR_FIRST.exec(asText(born))?.[1];
  const day = toDate(monthAndDay ? `${LEAP_YEAR}-${monthAndDay}` : born);
  if (!day) return undefined;
  const thisYear = dayjs(day).year(today.year());
  return (thisYear.isBefore(today, 'day') ? dayjs(day).year(today.year() + 1) : thisYear).toDate();
}

export class Birthday extends recordWith({
  id: 'ID',
  cadNre: 'NRE',
  nome: 'NOME_ABRV',
  codigoSituacao: 'CD_SITUACAO',
  situacaoDesc: 'DESC_SITUACAO',
}) {
  readonly situacao = this.codigoSituacao
    ? { codigo: this.codigoSituacao, descricao: this.situacaoDesc }
    : {};
  readonly data?: Date;
  readonly fotoUrl: string;

  constructor(row: ServerRow, server: string) {
    super(row);
    const photo = asText(row['FOTO_URL']);
    this.data = nextBirthday(row['BIRTHDAY']);
    this.fotoUrl = photo && server + photo;
  }
}

/** The nearest birthdays first, and those without a date last. */
export class BirthdayList extends RecordList<Birthday> {
  constructor(rows: ServerRow[], server: string) {
    const time = ({ data }: Birthday) => data?.getTime() ?? Number.MAX_SAFE_INTEGER;
    const number = ({ cadNre }: Birthday) => parseInt(cadNre, 10) || 0;
    const birthdays = rows.map((row) => new Birthday(row, server));
    super(birthdays.sort((a, b) => time(a) - time(b) || number(a) - number(b)));
  }
}
