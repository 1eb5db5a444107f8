import { mayActFor, peopleInCharge, photoUrl, type Person } from '../data/people';
import { asListed } from '../params';
import { procedure, type Call } from '../route';

const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** Whether the text contains each word of `pv_search`, ignoring case and accents. */
export function matchesSearch(call: Call, text: string): boolean {
  const words = plain(call.param('pv_search')).split(/[\s-]+/);
  return words.every((word) => plain(text).includes(word));
}

/** The people who match the call's search. */
export function foundAmong(call: Call, people: Person[]) {
  const rows = people
    .filter(({ code, fullName }) => matchesSearch(call, `${code} ${fullName}`))
    .slice(0, Number(call.param('pv_nr_records')) || undefined)
    .map((person) => ({
      CAD_NRE_EMPLOYEE: Number(person.code),
      CAD_NRE_EMPLOYEE_NOME_COMP: person.fullName,
      PHOTOURL: photoUrl(person),
    }));
  return { EMPLOYEES: asListed(rows) };
}

/** Lists the people in the signed-in user's charge. `pv_cad_nre` makes no difference. */
const searchEmployees = (call: Call) => foundAmong(call, peopleInCharge(call));

export const routes = [
  procedure('pay_man_json.get_manager_all_employees_json', searchEmployees),
  procedure('pay_cad_json.get_colab_info_json', (call) => ({
    ColabInfo: { IS_COLAB: String(mayActFor(call, call.param('pv_cad_nre') || call.user.code)) },
  })),
];
