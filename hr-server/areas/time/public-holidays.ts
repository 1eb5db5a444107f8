import type { Text } from '../../route';
import { addDays } from './days';

export interface PublicHoliday {
  code: string;
  name: Text;
}

/** `when` is a day of the year, or the number of days after Easter. */
const HOLIDAYS: [when: string | number, ...Text][] = [
  ['01-01', 'Ano Novo', 'New Year’s Day'],
  [-2, 'Sexta-feira Santa', 'Good Friday'],
  [0, 'Páscoa', 'Easter Sunday'],
  ['04-25', 'Dia da Liberdade', 'Freedom Day'],
  ['05-01', 'Dia do Trabalhador', 'Labour Day'],
  [60, 'Corpo de Deus', 'Corpus Christi'],
  ['06-10', 'Dia de Portugal', 'Portugal Day'],
  ['08-15', 'Assunção de Nossa Senhora', 'Assumption Day'],
  ['10-05', 'Implantação da República', 'Republic Day'],
  ['11-01', 'Todos os Santos', 'All Saints’ Day'],
  ['12-01', 'Restauração da Independência', 'Restoration of Independence'],
  ['12-08', 'Imaculada Conceição', 'Immaculate Conception'],
  ['12-25', 'Natal', 'Christmas Day'],
];

/** The Gregorian rule: the Sunday after the church's first full moon of spring. */
function easter(year: number): string {
  const golden = year % 19;
  const century = Math.floor(year / 100);
  const shift = century - Math.floor(century / 4) - Math.floor((8 * century + 13) / 25);
  const moon = (shift + 19 * golden + 15) % 30;
  const early = moon === 29 || (moon === 28 && golden > 10);
  const fullMoon = addDays(`${String(year).padStart(4, '0')}-03-21`, moon - Number(early));
  return addDays(fullMoon, 7 - new Date(fullMoon).getUTCDay());
}

const years = new Map<string, Map<string, PublicHoliday>>();

/** The Portuguese public holiday on that day, in any year. */
export function publicHoliday(day: string): PublicHoliday | undefined {
  const year = day.slice(0, 4);
  if (!years.has(year)) {
    const entries = HOLIDAYS.map(([when, ...name], index): [string, PublicHoliday] => [
      typeof when === 'string' ? `${year}-${when}` : addDays(easter(Number(year)), when),
      { code: String(index + 1), name },
    ]);
    years.set(year, new Map(entries));
  }
  return years.get(year)?.get(day);
}
