import type { Model } from '../../approvals';
import type { Row } from '../../route';
import { recordOf, type EmployeeRecord } from './employee-records';

const onRecord =
  (write: (record: EmployeeRecord, change: Row) => void): Model['apply'] =>
  (org, { employee, change }) =>
    write(recordOf(org, employee), { ...change });

/** Updates the row that `isOld` finds, but keeps its id. If there is none, adds a new row. */
function put(rows: Row[], change: Row, isOld: (row: Row) => boolean): void {
  const old = rows.find(isOld);
  if (old) Object.assign(old, change, { ID: old['ID'] });
  else rows.push(change);
}

const sameMember = (member: Row) => (row: Row) => row['CD_AGREGADO'] === member['CD_AGREGADO'];

export const MODELS = {
  identification: {
    id: 11,
    code: 'PRT_APROV_IDENTIFICACAO',
    name: ['Alteração de identificação', 'Change of identification'],
    apply: onRecord((record, change) => put([record.identification], change, () => true)),
  },
  addresses: {
    id: 12,
    code: 'PRT_APROV_ENDERECOS',
    name: ['Alteração de endereços', 'Change of addresses'],
    apply: onRecord((record, change) => put([record.addresses], change, () => true)),
  },
  member: {
    id: 13,
    code: 'PRT_APROV_AGREGADOS',
    name: ['Alteração do agregado', 'Change of household'],
    apply: onRecord((record, change) => put(record.household, change, sameMember(change))),
  },
  memberRemoval: {
    id: 14,
    code: 'PRT_APROV_DEL_AGREGADOS',
    name: ['Remoção de agregado', 'Removal of a household member'],
    apply: onRecord((record, change) => {
      record.household = record.household.filter((row) => !sameMember(change)(row));
    }),
  },
  school: {
    id: 15,
    code: 'PRT_APROV_ESTAB_ENSINO',
    name: ['Estabelecimento de ensino', 'Educational establishment'],
    apply: onRecord((record, { INITIAL_ID, ...change }) =>
      put(record.schools, change, (row) => row['ID'] === INITIAL_ID),
    ),
  },
} satisfies Record<string, Model>;
