import { domainsOf } from '../../data/domains';
import { ESTABLISHMENTS, INSURED_TYPES, QUALIFICATIONS, SCHOOL_LEVELS } from './employee-records';
import { parametersOf } from '../../data/parameters';
import { photoUrl } from '../../data/people';
import { COUNTRIES, DISTRICTS, MUNICIPALITIES, PARISHES, POSTAL_CODES } from '../../data/places';
import { inLanguage, type Call, type LookUp, type Row } from '../../route';

// Adds the text of each code to stored rows, in the caller's language, as the procedures send them.

export function lookUp(call: Call, list: LookUp, code: string): string {
  const [pt = '', en = pt] = list[code] ?? [];
  return inLanguage(call, pt, en);
}

/**
 * Returns the text of each code, such as "SEXO_DESC" for "SEXO". `domains` maps each code's key to
 * its domain: the whole name, or the start of it.
 */
export function meanings({ org, lang }: Call, row: Row, domains: Record<string, string>): Row {
  const entries = Object.entries(domains).map(([key, name]) => {
    const [, values] = [...domainsOf(org)].find(([domain]) => domain.startsWith(name)) ?? [];
    return [`${key}_DESC`, values?.find(({ value }) => value === row[key])?.[lang] ?? ''];
  });
  return Object.fromEntries(entries);
}

/** Converts "DT_…" to the organisation's date mask, for dates that the client shows as received. */
export function datesInMask({ org }: Call, row: Row): Row {
  const dayFirst = /^d/i.test(parametersOf(org).get('FW_DATE_MASK') ?? '');
  const entries = Object.entries(row).map(([key, value]) => [
    key,
    dayFirst && key.startsWith('DT_') ? value.split('-').reverse().join('-') : value,
  ]);
  return Object.fromEntries(entries);
}

export function identificationTexts(call: Call, row: Row) {
  const country = COUNTRIES.find(({ code }) => code === row['PAIS_CD_PAIS']);
  const isHere = (place: { CD_DISTR: string; CD_CONC?: string; CD_FREG?: string }) =>
    place.CD_DISTR === row['DISTR_CD_DISTR'] &&
    (!place.CD_CONC || place.CD_CONC === row['CONC_CD_CONC']) &&
    (!place.CD_FREG || place.CD_FREG === row['FREG_CD_FREG']);
  const manager = call.org.person(call.org.person(row['CAD_NRE'])?.manager ?? '');
  const director = call.org.person(manager?.manager ?? '') ?? manager;
  return {
    ...row,
    ...meanings(call, row, {
      EST_CIVIL: 'ESTADO_CIVIL',
      SEXO: 'SEXO',
      SHOW_BIRTHDAY_DAY: 'SIM_NAO',
    }),
    PHOTOURL: photoUrl({ code: row['CAD_NRE'] }),
    HAB_LIT_DS_COMP: lookUp(call, QUALIFICATIONS, row['HAB_LIT_CD_HAB_LIT']),
    ID_COUNTRY: country?.id,
    PAIS_DS_PAIS: country?.[call.lang],
    DISTR_DS_DISTR: DISTRICTS.find(isHere)?.DS_DISTR,
    CONC_DS_CONC: MUNICIPALITIES.find(isHere)?.DS_CONC,
    FREG_DS_COMP: PARISHES.find(isHere)?.DS_COMP,
    MANAGER_COD: manager?.code,
    MANAGER_NOME_COMP: manager?.fullName,
    DIR_CD_DIRECTOR: director?.code,
    DIR_NOME_COMP: director?.fullName,
  };
}

export function addressesTexts(call: Call, row: Row) {
  const address = (postal: string, locality: string, countryKey = postal) => {
    const code = POSTAL_CODES.find(({ ID }) => ID === row[`ID_COD_POSTAL${postal}`]);
    const country = COUNTRIES.find(({ id }) => id === row[`ID_COUNTRY${countryKey}`]);
    const [first, second] = code?.CD_POSTAL.split('-') ?? [];
    return {
      [`CD_POSTAL${postal}`]: first,
      [`NR_ORDEM_POSTAL${postal}`]: second,
      [locality]: code?.LOCALIDADE,
      [`CD_PAIS${countryKey}`]: country?.code,
      [`PAIS${countryKey}_DESC`]: country?.[call.lang],
    };
  };
  return {
    ...row,
    ...address('', 'LOCALIDADE', '_RES'),
    ...address('_CORRESP', 'LOCAL_CORR'),
    ...address('_RECIBO', 'LOCAL_REC'),
    ...meanings(call, row, { RECIBO_MAIL: 'SIM_NAO' }),
  };
}

export function memberTexts(call: Call, row: Row) {
  return {
    ...row,
    ...meanings(call, row, {
      SEXO: 'SEXO',
      GRAU_PARENT: 'PARENTESCO',
      AFECTA_IRS: 'SIM_NAO',
      GRAU_DEFICIENCIA: 'GRAU_DEFIC',
      AFECTA_ACUMS: 'SIM_NAO',
      ABONO_FAM: 'SIM_NAO',
      STATUS_SESC: 'PAY_CAD_AGREGADOS_STATUS_SESC',
      TP_PAG_SESC: 'PAY_CAD_AGR_TP_PAG_SUB_ESC',
    }),
    TP_SEGURADO_DESC: lookUp(call, INSURED_TYPES, row['TP_SEGURADO']),
    CD_ESCOLAR_DESC: lookUp(call, SCHOOL_LEVELS, row['NE_CD_ESCOLAR']),
  };
}

/** The procedures for schools write their dates with dots. */
export function schoolTexts(call: Call, row: Row) {
  return {
    ...row,
    ESTAB_DESC: lookUp(call, ESTABLISHMENTS, row['ESTAB_ENSINO_ID']),
    DT_INI: row['DT_INI']?.replaceAll('-', '.'),
    DT_FIM: row['DT_FIM']?.replaceAll('-', '.'),
  };
}
