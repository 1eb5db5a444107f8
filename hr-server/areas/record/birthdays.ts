import { photoUrl } from '../../data/people';
import { procedure, type Call } from '../../route';
import { dayFromToday } from '../../seeds';
import { recordOf } from './employee-records';

/** Colleagues who never sign in, each with the days from today to their birthday. */
const OTHERS: [name: string, days: number][] = [
  ['C. Rascunho', 0],
  ['D. Esquema', 1],
  ['F. Maqueta', 3],
  ['G. Simulado', 3],
  ['H. Ensaio', 8],
  ['I. Amostra', 15],
  ['J. Modelo', 24],
  ['L. Figurino', -1],
];

function birthdays({ org }: Call) {
  const people = org.people
    .map((person) => recordOf(org, person).identification)
    .filter((row) => row['SHOW_BIRTHDAY_DAY'] !== 'N' && row['DT_NASC'])
    .map((row) => ({
      NRE: row['CAD_NRE'],
      NOME_ABRV: row['NOME_ABRV'],
      BIRTHDAY: row['DT_NASC'].replaceAll('-', '.'),
      FOTO_URL: photoUrl({ code: row['CAD_NRE'] }),
    }));
  // These colleagues were born in leap years, so that their birthday can also be 29 February.
  const others = OTHERS.map(([name, days], index) => ({
    NRE: String(1901 + index),
    NOME_ABRV: name,
    BIRTHDAY: `${68 + 4 * index}${dayFromToday(days).slice(4).replaceAll('-', '.')}`,
    FOTO_URL: '',
  }));
  return { BIRTHDAYS: [...people, ...others].map((row) => ({ ID: row.NRE, ...row })) };
}

export const routes = [procedure('pay_cad_ident_json.get_birthdays_json', birthdays)];
