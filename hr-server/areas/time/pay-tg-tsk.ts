import type { Additions } from '../../additions';
import { asListed, employeeOf } from '../../params';
import { inLanguage, procedures, refuse, type Call, type FormRow, type Text } from '../../route';
import { minutesBetween, minutesOf, readHour } from './days';
import { askFor, TIME_MODELS } from './request-models';
import { requireFound, documentsOf, readPeriod, registered, requestRows } from './request-params';

interface Qualifier {
  id: string;
  label: Text;
  /** The id of the qualifier above this one. Its value decides which values are offered. */
  parent?: string;
  required?: boolean;
  values: [id: string, name: string, parentValue?: string][];
}

const CUSTOMER: Qualifier = {
  id: '1',
  label: ['Cliente', 'Customer'],
  required: true,
  values: [
    ['101', 'Câmara de Vale Claro'],
    ['102', 'Moagens do Sul'],
    ['103', 'Escola da Ribeira'],
  ],
};
const SITE: Qualifier = {
  id: '2',
  label: ['Obra', 'Site'],
  parent: '1',
  values: [
    ['201', 'Mercado', '101'],
    ['202', 'Biblioteca', '101'],
    ['203', 'Silo norte', '102'],
  ],
};
const STAGE: Qualifier = {
  id: '3',
  label: ['Fase', 'Stage'],
  parent: '2',
  values: [
    ['301', 'Fundações', '201'],
    ['302', 'Cobertura', '201'],
    ['303', 'Acabamentos', '202'],
    ['304', 'Estrutura', '203'],
  ],
};
const STORE: Qualifier = {
  id: '4',
  label: ['Armazém', 'Warehouse'],
  values: [
    ['401', 'Lisboa'],
    ['402', 'Porto'],
  ],
};

export const TASKS: { id: string; code: string; name: Text; qualifiers: Qualifier[] }[] = [
  { id: '7', code: 'OBR', name: ['Obras', 'Building works'], qualifiers: [CUSTOMER, SITE, STAGE] },
  { id: '8', code: 'INV', name: ['Inventário anual', 'Yearly stocktaking'], qualifiers: [STORE] },
  { id: '9', code: 'FOR', name: ['Formação interna', 'In-house training'], qualifiers: [] },
];

const findTask = (id: string) => TASKS.find((task) => task.id === id);
const findQualifier = (id: string) =>
  TASKS.flatMap(({ qualifiers }) => qualifiers).find((qualifier) => qualifier.id === id);

function readTaskTime(call: Call, row: FormRow) {
  const period = readPeriod(
    call,
    row,
    'parr_date_start',
    'parr_date_end',
    'parr_time_start',
    'parr_time_end',
  );
  const task = requireFound(call, findTask(row.param('parr_task_id')), 'uma tarefa', 'a task');
  const charged = row.param('parr_nr_min_imput');
  if (!charged && !period.hourStart) {
    throw refuse(
      call,
      'Indique as horas, ou o tempo imputável.',
      'Give the hours, or the chargeable time.',
    );
  }
  const qualifiers = row.list('parr_task_param_id').map((id, index) => {
    const qualifier = task.qualifiers.find((one) => one.id === id);
    const { label, values } = requireFound(call, qualifier, 'um qualificador', 'a qualifier');
    const found = values.find(([value]) => value === row.list('parr_qual')[index]);
    return {
      label: inLanguage(call, ...label),
      value: requireFound(call, found, 'um valor', 'a value')[1],
    };
  });
  return {
    ...period,
    task: task.id,
    description: task.name,
    minutes: charged
      ? minutesOf(readHour(call, charged))
      : minutesBetween(period.hourStart, period.hourEnd),
    qualifiers,
    notes: row.param('parr_obs'),
  };
}

export const routes = procedures('pay_tg_tsk_json', {
  get_pay_tg_tsk_tasks: (call) => ({
    TASKS: TASKS.map(({ id, code, name }) => ({
      ID: id,
      CODE: code,
      FULL_DESC: inLanguage(call, ...name),
    })),
  }),
  get_qualifiers: (call) => ({
    QUAL: asListed(
      (findTask(call.param('pn_task_id'))?.qualifiers ?? []).map(
        ({ id, label, parent = '', required }) => ({
          ID: id,
          LABEL: inLanguage(call, ...label),
          STRUCT_GROUPS_TYPES_ID: `1${id}`,
          // The form starts with each qualifier's first value, so send the parent's first one.
          group_father_id: findQualifier(parent)?.values[0][0] ?? '',
          PARENT_ID: parent,
          REQUIRED: required ? 'Y' : 'N',
        }),
      ),
    ),
  }),
  get_qual_registers: (call) => ({
    VALUES: asListed(
      (findQualifier(call.param('pv_qual_id'))?.values ?? [])
        .filter(([, , parent = '']) => parent === call.param('pv_group_father_id'))
        .map(([ID, VALUE]) => ({ ID, VALUE })),
    ),
  }),
  set_tasks: (call) => {
    const employee = employeeOf(call, call.param('parr_cad_nre'));
    const asked = requestRows(call, 'parr_cad_nre').map((row) => ({
      record: { ...readTaskTime(call, row), employee: employee.code },
      documents: documentsOf(row, 'parr_desc_doc'),
    }));
    const processes = asked.map(({ record, documents }) =>
      askFor(call.org, TIME_MODELS.task, record, { employee, by: call.user, documents }),
    );
    return registered(call, processes);
  },
});

export const additions: Additions = () => ({
  domains: {
    YES_NO: [
      ['N', 'Não', 'No'],
      ['Y', 'Sim', 'Yes'],
    ],
  },
});
