import { COUNTRIES, DISTRICTS, MUNICIPALITIES, PARISHES, POSTAL_CODES } from '../data/places';
import { procedure } from '../route';

/** A list as the procedures send it: a single row without an array, and an empty list as "". */
const asSent = <T>(rows: T[]) => (rows.length > 1 ? rows : (rows[0] ?? ''));

export const routes = [
  procedure('sc_json.get_sc_countries_json', ({ lang }) => ({
    PAISES: COUNTRIES.map(({ id, code, ...names }) => ({
      ID: id,
      ALPHA_2: code,
      NAME: names[lang],
    })).sort((a, b) => a.NAME.localeCompare(b.NAME)),
  })),
  procedure('sc_json.get_sc_postal_codes_json', ({ param }) => {
    const found = POSTAL_CODES.filter((row) => row.CD_POSTAL.includes(param('pv_code')));
    return { CODIGOS_POSTAIS: asSent(found.slice(0, Number(param('pv_nr_records')) || 10)) };
  }),
  procedure('erp_tesq_json.get_distritos_json', () => ({ DISTRITOS: DISTRICTS })),
  procedure('erp_tesq_json.get_concelhos_json', ({ param }) => ({
    CONCELHOS: asSent(MUNICIPALITIES.filter((row) => row.CD_DISTR === param('pv_cd_distr'))),
  })),
  procedure('erp_tesq_json.get_freguesias_json', ({ param }) => ({
    FREGUESIAS: asSent(
      PARISHES.filter(
        (row) => row.CD_DISTR === param('pv_cd_distr') && row.CD_CONC === param('pv_cd_conc'),
      ),
    ),
  })),
];
