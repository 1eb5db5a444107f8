import dayjs from 'dayjs';
import { dateMask, ISO_MASK } from '@framework/values/date-formats';
import { HouseholdMember } from './agregados/household-member';
import { AddressesRecord } from './enderecos/addresses-record';
import { SchoolRecord } from './estabelecimentos/school-record';
import { IdentificationRecord } from './identificacao/identification-record';
import { toDate } from '@framework/records/record-fields';

const files = (...names: string[]) => names.map((name) => new File([''], name));

/** "name=value" of each part, in order. */
const parts = (record: { toData(): FormData }) =>
  [...record.toData()].map(([name, part]) => `${name}=${part instanceof File ? part.name : part}`);
const filled = (record: { toData(): FormData }) => parts(record).filter((p) => !p.endsWith('='));

beforeEach(() => dateMask.set('DD-MM-YYYY'));
afterEach(() => {
  dateMask.set(ISO_MASK);
  vi.unstubAllEnvs();
});

describe('a date of the server', () => {
  it.each(['1985-03-05', '1985.03.05', '1985-03-05T00:00:00Z', '05-03-1985', '05-03-1985 10:30'])(
    '%s is 5 March, west of Greenwich too',
    (text) => {
      vi.stubEnv('TZ', 'Atlantic/Azores');
      expect(toDate(text)).toEqual(new Date(1985, 2, 5, 12));
    },
  );

  it.each(['', undefined, '1985-02-31', 'soon'])('%j is no date', (text) => {
    expect(toDate(text)).toBeUndefined();
  });

  it('goes back as it came when it cannot be read, from a copy too', () => {
    const record = new IdentificationRecord({ DT_NASC: '1950-00-00' }, '').clone();
    expect(parts(record)).toContain('pv_dt_nasc=1950-00-00');
  });
});

describe('identification', () => {
  const ROW = {
    ID: 55,
    CAD_NRE: 1001,
    PHOTOURL: 'f.png',
    NOME_COMP: 'Ana Um',
    EST_CIVIL: 'C',
    SEXO: 'F',
    DT_NASC: '1985-03-05',
    HAB_LIT_CD_HAB_LIT: 5,
    PAIS_CD_PAIS: 'PT',
    CD_PAIS_NACIONAL: 'ES',
    DISTR_CD_DISTR: 11,
    CONC_CD_CONC: '06',
    FREG_CD_FREG: '01',
  };

  it('sends back each code, also one that came without its text', () => {
    const record = new IdentificationRecord(ROW).clone();
    record.upload = files('a.png', 'b.png');
    expect(filled(record)).toEqual([
      'pv_id=55',
      'pv_nre=1001',
      'pv_nome_comp=Ana Um',
      'pv_sexo=F',
      'pv_est_civil=C',
      'pv_cd_hab_lit=5',
      'pv_cd_conc=06',
      'pv_cd_distr=11',
      'pv_cd_freg=01',
      'pv_cd_pais=PT',
      'pv_cd_pais_nacional=PT',
      'pv_show_birthday_day=S',
      'pv_dt_nasc=05-03-1985',
      'parr_file_just=a.png',
      'parr_file_just=b.png',
    ]);
  });

  it('sends nothing for what the form left empty or half typed', () => {
    const left = { pais: 'Port', distrito: null, genero: null, dataNascimento: null, upload: [] };
    const sent = parts(Object.assign(new IdentificationRecord(ROW), left));
    expect(sent).toEqual(expect.arrayContaining(['pv_cd_pais=', 'pv_cd_distr=', 'pv_sexo=']));
    expect(sent.join()).not.toMatch(/pv_dt_|parr_|undefined|null/);
  });

  it('is copied with its dates, but without the choices and files of a form', () => {
    const record = new IdentificationRecord({ ...ROW, SHOW_BIRTHDAY_DAY: 'N' }, 'http://hr/');
    Object.assign(record, { estadoCivil: { value: 'D' }, dataTitulo: dayjs(new Date(2020, 0, 2)) });
    record.upload = files('a.png');
    expect(record.clone()).toMatchObject({
      foto: 'http://hr/f.png',
      estadoCivil: { value: 'C' },
      showBirthday: { value: 'N' },
      dataTitulo: new Date(2020, 0, 2, 12),
      upload: '',
    });
    expect(new IdentificationRecord({}, 'http://hr/')).toMatchObject({ foto: '', pais: '' });
  });
});

describe('addresses', () => {
  const FULL = 'x'.repeat(40);

  const linesOf = (record: AddressesRecord) =>
    parts(record)
      .slice(2, 4)
      .map((part) => part.split('=')[1]);

  it.each([
    ['Rua Velha 1', '2.º Esq.', 'Rua Velha 1 2.º Esq.'],
    ['Rua das Camélias, 14, 3.º Esquerdo', 'Torre 2', 'Rua das Camélias, 14, 3.º Esquerdo Torre 2'],
    ['', 'Lote 4', 'Lote 4'],
    [FULL, 'y'.repeat(60), FULL + 'y'.repeat(60)],
  ])('joins "%s" and "%s", and leaves them so', (MORADA_1, MORADA_2, shown) => {
    const record = new AddressesRecord({ MORADA_1, MORADA_2 });
    expect([record.moradaResid, ...linesOf(record)]).toEqual([shown, MORADA_1, MORADA_2]);
  });

  it.each([
    [FULL, ''],
    ['Rua da Fundação Engenheiro António Champ', 'alimaud, 3.º'],
    ['Avenida dos Descobrimentos Portugueses, ', '1024, 3.º'],
    ['Avenida dos Descobrimentos Portugueses 1', ' Dto.'],
    [FULL, 'y'.repeat(60)],
  ])('breaks a new one into "%s" and "%s", which read the same', (MORADA_1, MORADA_2) => {
    const moradaResid = MORADA_1 + MORADA_2;
    const record = Object.assign(new AddressesRecord({ MORADA_1: 'Rua Velha' }), { moradaResid });
    expect(linesOf(record)).toEqual([MORADA_1, MORADA_2]);
    expect(record.clone().moradaResid).toBe(moradaResid);
  });

  it("puts a blank where the user's own line ends", () => {
    const record = Object.assign(new AddressesRecord(), { moradaResid: 'Rua Nova 12\n4.º Dto' });
    expect(linesOf(record)).toEqual(['Rua Nova 12 4.º Dto', '']);
  });

  it('loses no postal code or country when saved unchanged', () => {
    const record = new AddressesRecord({
      ID_COD_POSTAL: 23,
      CD_POSTAL: '28013',
      DS_AREA_POSTAL: 'Madrid',
      ID_COUNTRY_RES: 2,
      ID_COD_POSTAL_CORRESP: 5,
      ID_COUNTRY_CORRESP: 1,
      ID_COD_POSTAL_RECIBO: 6,
      ID_COUNTRY_RECIBO: 3,
    }).clone();
    expect(record.codigoPostResid).toEqual({ ID: '23', CD_POSTAL: '28013', LOCALIDADE: 'Madrid' });
    expect(filled(record)).toEqual([
      'pv_sc_postal_code_id=23',
      'pv_sc_countries_id=2',
      'pv_sc_countries_id_corresp=1',
      'pv_sc_postal_code_id_corresp=5',
      'pv_sc_countries_id_recibo=3',
      'pv_sc_postal_code_id_recibo=6',
      'pv_recibo_mail=N',
    ]);
  });
});

describe('a school', () => {
  it.each([
    ['current', { ID: 5 }, '', '5'],
    ['current, with a null', { ID: 5, INITIAL_ID: null }, '', '5'],
    ['changed and pending', { ID: 12, INITIAL_ID: 5 }, '12', '5'],
    ['added and pending', { ID: 12, INITIAL_ID: '' }, '12', ''],
    ['new', {}, '', ''],
  ])('that is %s names the right record, also as a copy', (_, ids, pv_id, pv_initial_id) => {
    const school = new SchoolRecord({
      ...ids,
      NRE: 1001,
      ESTAB_ENSINO_ID: 40,
      DT_INI: '2018.09.01',
    });
    expect(school.clone().toData()).toStrictEqual({
      pv_id,
      pv_initial_id,
      pv_nre: '1001',
      pv_estab_ensino_id: '40',
      pv_dt_ini: '01-09-2018',
    });
  });

  it('can be copied without an establishment', () => {
    expect(new SchoolRecord({ ID: 5 }).clone()).toMatchObject({
      id: '5',
      estabelecimento: undefined,
    });
  });
});

describe('a household member', () => {
  it('is sent in the order that the server takes', () => {
    const member = new HouseholdMember({
      ID: 1,
      NOME_AGREGADO: 'Rita',
      CAD_NRE: 1001,
      CD_AGREGADO: 2,
      GRAU_PARENT: 'F',
      NE_CD_ESCOLAR: 0,
      TP_SEGURADO: 'C',
      STATUS_SESC: 'A',
      DT_INI: '2015-06-01',
      DT_FIM: '2025-06-01',
    }).clone();
    Object.assign(member, { upload: files('a.png'), docComprovSesc: files('b.png') });
    expect(filled(member)).toEqual([
      'pv_id=1',
      'pv_nome_agregado=Rita',
      'pv_cad_nre=1001',
      'pv_cd_agregado=2',
      'pv_sexo=F',
      'pv_grau_parent=F',
      'pv_tp_segurado=C',
      'pv_dt_fim=01-06-2025',
      'pv_dt_ini=01-06-2015',
      'parr_file_just=a.png',
      'pv_status_sesc=A',
      'parr_file_sesc=b.png',
    ]);
  });

  it.each([
    ['en', 'Female'],
    ['pt', 'Feminino'],
  ])('in "%s" counts as %s without a sex, but not when only its text is missing', (lang, text) => {
    dayjs.locale(lang);
    expect(new HouseholdMember().genero).toEqual({ value: 'F', meaning: text });
    expect(new HouseholdMember({ SEXO: 'M' }).genero).toEqual({ value: 'M', meaning: '' });
  });
});
