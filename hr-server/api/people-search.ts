import { mayActFor, peopleInCharge, photoUrl } from '../data/people';
import { asListed } from '../params';
import { procedure, type Call } from '../route';

const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** Whose people are listed is the session's to say, not `pv_cad_nre`'s. */
function searchEmployees(call: Call) {
  const words = plain(call.param('pv_search')).split(/[\s-]+/);
  const rows = peopleInCharge(call)
    .filter(({ code, fullName }) =>
      words.every((word) => plain(`${code} ${fullName}`).includes(word)),
    )
    .slice(0, Number(call.param('pv_nr_records')) || undefined)
    .map((person) => ({
      CAD_NRE_EMPLOYEE: Number(person.code),
      CAD_NRE_EMPLOYEE_NOME_COMP: person.fullName,
      PHOTOURL: photoUrl(person),
    }));
  return { EMPLOYEES: asListed(rows) };
}

export const routes = [
  procedure('pay_man_json.get_manager_all_employees_json', searchEmployees),
  procedure('pay_cad_json.get_colab_info_json', (call) => ({
    ColabInfo: { IS_COLAB: String(mayActFor(call, call.param('pv_cad_nre') || call.user.code)) },
  })),
];
