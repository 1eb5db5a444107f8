import { ESTABLISHMENTS, INSURED_TYPES, QUALIFICATIONS, SCHOOL_LEVELS } from './employee-records';
import { lookUp } from './record-texts';
import { procedure, type LookUp } from '../../route';

function list(name: string, key: string, entries: LookUp, codeKey: string, textKey: string) {
  return procedure(`pay_cad_param_json.${name}`, (call) => ({
    [key]: Object.keys(entries).map((code) => ({
      [codeKey]: code,
      [textKey]: lookUp(call, entries, code),
    })),
  }));
}

export const routes = [
  list('get_habs_liters_json', 'HABS_LITERS', QUALIFICATIONS, 'CD_HAB_LIT', 'DS_COMP'),
  list('get_estab_ensino_json', 'ESTAB_ENSINO_PARAM', ESTABLISHMENTS, 'ID', 'DS_REDUZ'),
  list('get_niveis_escolaridade_json', 'NIVEIS_ESCOL', SCHOOL_LEVELS, 'CD_ESCOLAR', 'DS_REDZ'),
  list('get_tipo_segurados_json', 'TIPOS_SEGURADOS', INSURED_TYPES, 'TP_SEGURADO', 'DS_COMP'),
];
