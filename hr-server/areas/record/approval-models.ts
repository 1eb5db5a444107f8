import type { EmployeeRecord, Row } from './employee-records';

/** A kind of request, and what its approval does to the employee's record. */
export interface Model {
  id: number;
  code: string;
  name: [pt: string, en: string];
  apply(record: EmployeeRecord, change: Row): void;
}

/** Puts `change` in the place of the row that `isOld` finds, which keeps its id; else adds it. */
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
    apply: (record, change) => put([record.identification], change, () => true),
  },
  addresses: {
    id: 12,
    code: 'PRT_APROV_ENDERECOS',
    name: ['Alteração de endereços', 'Change of addresses'],
    apply: (record, change) => put([record.addresses], change, () => true),
  },
  member: {
    id: 13,
    code: 'PRT_APROV_AGREGADOS',
    name: ['Alteração do agregado', 'Change of household'],
    apply: (record, change) => put(record.household, change, sameMember(change)),
  },
  memberRemoval: {
    id: 14,
    code: 'PRT_APROV_DEL_AGREGADOS',
    name: ['Remoção de agregado', 'Removal of a household member'],
    apply: (record, change) => {
      record.household = record.household.filter((row) => !sameMember(change)(row));
    },
  },
  school: {
    id: 15,
    code: 'PRT_APROV_ESTAB_ENSINO',
    name: ['Estabelecimento de ensino', 'Educational establishment'],
    apply: (record, { INITIAL_ID, ...change }) =>
      put(record.schools, change, (row) => row['ID'] === INITIAL_ID),
  },
} satisfies Record<string, Model>;
