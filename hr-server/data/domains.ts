import { perOrganisation } from '../organisation';

export interface DomainEntry {
  id: string;
  value: string;
  pt: string;
  en: string;
  enabled: string;
}

type Row = [value: string, pt: string, en: string];

const MARITAL_STATUS: Row[] = [
  ['S', 'Solteiro', 'Single'],
  ['C', 'Casado', 'Married'],
  ['U', 'União de facto', 'Civil partnership'],
  ['D', 'Divorciado', 'Divorced'],
  ['V', 'Viúvo', 'Widowed'],
];

const SHARED: Record<string, Row[]> = {
  SIM_NAO: [
    ['S', 'Sim', 'Yes'],
    ['N', 'Não', 'No'],
  ],
  SEXO: [
    ['F', 'Feminino', 'Female'],
    ['M', 'Masculino', 'Male'],
  ],
  PARENTESCO: [
    ['C', 'Cônjuge', 'Spouse'],
    ['F', 'Filho', 'Child'],
    ['E', 'Enteado', 'Stepchild'],
    ['A', 'Ascendente', 'Parent or grandparent'],
    ['O', 'Outro', 'Other'],
  ],
  GRAU_DEFIC: [
    ['N', 'Sem deficiência', 'None'],
    ['1', 'Inferior a 60%', 'Below 60%'],
    ['2', 'Igual ou superior a 60%', '60% or more'],
  ],
  PAY_CAD_AGREGADOS_STATUS_SESC: [
    ['A', 'Ativo', 'Active'],
    ['S', 'Suspenso', 'Suspended'],
    ['I', 'Inativo', 'Inactive'],
  ],
  PAY_CAD_AGR_TP_PAG_SUB_ESC: [
    ['M', 'Mensal', 'Monthly'],
    ['T', 'Trimestral', 'Quarterly'],
    ['A', 'Anual', 'Yearly'],
  ],
  WFUI_ACT_FINISHED_STATUS: [
    ['APR', 'Aprovado', 'Approved'],
    ['REJ', 'Rejeitado', 'Rejected'],
    ['CAN', 'Cancelado', 'Cancelled'],
  ],
};

/** Each organisation's domains by name. The two keep marital status under different names. */
export const domainsOf = perOrganisation((org) => {
  const maritalStatus = org.code === 'acme' ? 'ESTADO_CIVIL_GHUX' : 'ESTADO_CIVIL_GRH';
  let lastId = 0;
  const toEntry = ([value, pt, en]: Row) => ({ id: String(++lastId), value, pt, en, enabled: 'S' });
  return new Map<string, DomainEntry[]>(
    Object.entries({ ...SHARED, [maritalStatus]: MARITAL_STATUS }).map(([name, rows]) => [
      name,
      rows.map(toEntry),
    ]),
  );
});
