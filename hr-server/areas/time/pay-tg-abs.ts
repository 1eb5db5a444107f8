import { asListed, employeeOf } from '../../params';
import { Envelope, inLanguage, procedures, refuse, type Call, type Text } from '../../route';
import { readDay, slashed } from './days';
import { movableDays } from './holiday-balance';
import { askFor, TIME_MODELS } from './request-models';
import {
  requireFound,
  documentsOf,
  matches,
  overlap,
  readPeriod,
  registered,
  requestRows,
  requireFree,
  type Period,
} from './request-params';
import { timeOf, type Absence } from './time-records';

type Code = Pick<Absence, 'type' | 'code' | 'description' | 'unit' | 'paid'>;

const TYPES: [string, Text][] = [
  ['N', ['Normal', 'Regular']],
  ['F', ['Por conta de férias', 'Taken from holidays']],
  ['L', ['Licença', 'Leave']],
];

const entry = (type: string, code: string, unit: Code['unit'], pt: string, en: string): Code => ({
  type,
  code,
  unit,
  description: [pt, en],
  paid: code !== '72',
});

export const ABSENCE_CODES = [
  entry('N', '30', 'H', 'Consulta médica', 'Medical appointment'),
  entry('N', '31', 'H', 'Assistência a filho', 'Care of a child'),
  entry('N', '32', 'H', 'Reunião escolar', 'School meeting'),
  entry('N', '40', 'C', 'Doença', 'Illness'),
  entry('N', '41', 'C', 'Falecimento de familiar', 'Bereavement'),
  entry('N', '42', 'U', 'Prova de avaliação', 'Examination'),
  entry('F', '60', 'U', 'Falta por conta de férias', 'Day taken from holidays'),
  entry('L', '70', 'C', 'Casamento', 'Marriage'),
  entry('L', '71', 'C', 'Licença parental', 'Parental leave'),
  entry('L', '72', 'C', 'Licença sem vencimento', 'Unpaid leave'),
];

function codeRow(call: Call, { code, description, unit }: Code) {
  const text = inLanguage(call, ...description);
  const MEANING = `${code} - ${text}`;
  return { ID: code, CODE: code, MEANING, SHORT_DESCRIPTION: text, UNIDADE: unit };
}

const codesOf = (call: Call, wanted: string) =>
  ABSENCE_CODES.filter(({ type }) => type === wanted).map((code) => codeRow(call, code));

function toJustify(call: Call, period: Period): Absence[] {
  return timeOf(call.org)
    .absences.approved(employeeOf(call))
    .filter((absence) => absence.toJustify && overlap(absence, period));
}

function setAbsences(call: Call) {
  const { org, user: by } = call;
  const employee = employeeOf(call);
  const movable = new Set(movableDays(org, employee));
  const asked = requestRows(call, 'pv_date_start').map((row) => {
    const period = readPeriod(
      call,
      row,
      'pv_date_start',
      'pv_date_end',
      'pv_time_start',
      'pv_time_end',
    );
    const found = ABSENCE_CODES.find(({ code }) => code === row.param('pv_absent_id'));
    const code = requireFound(call, found, 'um motivo', 'a reason');
    const holidayDays = row.list('pv_hol_day').flatMap((day) => (day ? readDay(call, day) : []));
    if (code.unit === 'H' && !period.hourStart) {
      throw refuse(call, 'Indique as horas da ausência.', 'Give the hours of the absence.');
    }
    if (code.type === 'F' && !holidayDays.length) {
      throw refuse(call, 'Escolha os dias de férias a usar.', 'Choose the holiday days to use.');
    }
    for (const day of holidayDays) {
      if (movable.delete(day)) continue;
      throw refuse(call, `${day} não é um dia de férias por usar.`, `${day} is no unused holiday.`);
    }
    const justifies = toJustify(call, period)[0]?.id;
    const notes = row.param('pv_obs');
    return {
      record: { ...period, ...code, employee: employee.code, notes, justifies, holidayDays },
      documents: documentsOf(row, 'pv_desc_doc'),
    };
  });
  const taken = timeOf(org)
    .absences.of(employee)
    .filter((absence) => !absence.toJustify);
  requireFree(
    call,
    asked.map(({ record }) => record),
    taken,
  );
  const processes = asked.map(({ record, documents }) =>
    askFor(org, TIME_MODELS.absence, record, { employee, by, documents }),
  );
  return registered(call, processes);
}

export const routes = [
  ...procedures('pay_tg_abs_param_json', {
    get_absent_types_json: (call) =>
      new Envelope(
        1,
        TYPES.map(([value, name]) => ({
          value,
          meaning: inLanguage(call, ...name),
          codes: codesOf(call, value),
        })),
      ),
    get_absent_codes_ac_json: (call) => {
      const found = codesOf(call, call.param('pv_absent_type'))
        .filter(({ MEANING }) => matches(call.param('pv_search'), MEANING))
        .slice(0, Number(call.param('pv_nr_records')) || undefined);
      return { ABSENTS_CODES: asListed(found) };
    },
  }),
  ...procedures('pay_tg_abs_json', {
    set_absent_json: setAbsences,
    get_absents_to_justify: (call) => {
      const [from, to] = [call.param('pv_date_time_start'), call.param('pv_date_time_end')];
      const [start, end] = [from, to].map((moment) => readDay(call, moment.slice(0, 8)));
      const found = toJustify(call, { start, end, hourStart: from.slice(8), hourEnd: to.slice(8) });
      const rows = found.map((absence) => ({
        ID: absence.id,
        Description: inLanguage(call, ...absence.description),
        DtStart: slashed(absence.start),
        DtEnd: slashed(absence.end),
        HourStart: absence.hourStart,
        HourEnd: absence.hourEnd,
      }));
      return rows.length ? { Absents: asListed(rows) } : {};
    },
  }),
];
