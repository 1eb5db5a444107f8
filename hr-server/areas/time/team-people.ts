import { foundAmong, matchesSearch } from '../../api/people-search';
import { peopleInCharge, photoUrl, type Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import { asListed, employeeOf } from '../../params';
import { procedures, type Call, type LookUp } from '../../route';
import { companyOf, DEPARTMENTS, siteOf, SITES } from '../record/company-data';
import { lookUp } from '../record/record-texts';

// The organisation tree, and the searches that find people for the team views.

/** Where a person works, keyed like the search parameters. The default is operations in Lisbon. */
function placeOf(org: Organisation, person: Person) {
  const { general, placements } = companyOf(org, person);
  return {
    pv_cd_estrutura: placements[0]?.['CD_ESTRUTURA'] ?? 'DO',
    pv_cd_estab: siteOf(general),
    pv_cd_areaf: general?.['CD_AREAF'] ?? '30',
  };
}

const teamOf = (org: Organisation, leader: Person) =>
  org.people.filter(({ manager }) => manager === leader.code);

const node = (person: Person, children: object[] = []) => ({
  nre: person.code,
  name: person.fullName,
  photoUrl: photoUrl(person),
  ...(children.length > 0 && { children }),
});

/**
 * The team that the employee leads, or else belongs to. Its leader is the root of the tree if that
 * is the employee, and otherwise the root's only child.
 */
function publicTree(call: Call) {
  const { org } = call;
  const withTeam = (leader: Person) =>
    node(
      leader,
      teamOf(org, leader).map((one) => node(one)),
    );
  const employee = employeeOf(call);
  const leader = org.person(employee.manager ?? '');
  if (!leader || teamOf(org, employee).length) return withTeam(employee);
  return node(org.person(leader.manager ?? '') ?? leader, [withTeam(leader)]);
}

function unitRows(call: Call, list: LookUp, codeKey: string) {
  const rows = Object.keys(list)
    .filter((code) => matchesSearch(call, `${code} ${lookUp(call, list, code)}`))
    .map((code) => ({ [codeKey]: code, DS_COMP: lookUp(call, list, code) }));
  return asListed(rows);
}

export const routes = [
  ...procedures('pay_man_json', {
    get_chef_public_consult: publicTree,
    get_hol_all_employees(call) {
      const isThere = (person: Person) =>
        Object.entries(placeOf(call.org, person)).every(([name, code]) =>
          ['', code].includes(call.param(name)),
        );
      return foundAmong(call, call.org.people.filter(isThere));
    },
    get_all_emps_managed: (call) => foundAmong(call, peopleInCharge(call).slice(1)),
  }),
  ...procedures('erp_tesq_company_json', {
    get_tesq_estruturas: (call) => ({
      TESQ_ESTRUTURAS: unitRows(call, DEPARTMENTS, 'CD_ESTRUTURA'),
    }),
    get_tesq_estabelecimentos_json: (call) => ({
      ESTABELECIMENTOS: unitRows(call, SITES, 'CD_ESTAB'),
    }),
  }),
];
