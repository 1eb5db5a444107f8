export const COUNTRIES = [
  ['PT', 'Portugal', 'Portugal'],
  ['ES', 'Espanha', 'Spain'],
  ['FR', 'França', 'France'],
  ['DE', 'Alemanha', 'Germany'],
  ['GB', 'Reino Unido', 'United Kingdom'],
  ['BR', 'Brasil', 'Brazil'],
  ['AO', 'Angola', 'Angola'],
  ['CV', 'Cabo Verde', 'Cape Verde'],
  ['MZ', 'Moçambique', 'Mozambique'],
  ['LU', 'Luxemburgo', 'Luxembourg'],
].map(([code, pt, en], index) => ({ id: String(index + 1), code, pt, en }));

/** Districts with their municipalities and parishes, each as "code name". */
const DIVISIONS: Record<string, Record<string, string[]>> = {
  '01 Aveiro': {
    '05 Aveiro': ['01 Aradas', '02 Cacia', '05 Esgueira'],
    '10 Ílhavo': ['06 Gafanha da Nazaré', '08 São Salvador'],
  },
  '03 Braga': {
    '03 Braga': ['19 Gualtar', '49 São Vicente', '51 São Vítor'],
    '08 Guimarães': ['04 Azurém', '13 Creixomil'],
  },
  '06 Coimbra': {
    '03 Coimbra': ['09 Ceira', '18 Santo António dos Olivais'],
    '05 Figueira da Foz': ['12 Tavarede', '14 São Pedro'],
  },
  '07 Évora': { '05 Évora': ['13 Torre de Coelheiros', '17 Canaviais'] },
  '08 Faro': {
    '05 Faro': ['03 Santa Bárbara de Nexe', '06 Montenegro'],
    '08 Loulé': ['01 Almancil', '05 Quarteira'],
  },
  '11 Lisboa': {
    '05 Cascais': ['01 Alcabideche', '06 São Domingos de Rana', '08 Cascais e Estoril'],
    '06 Lisboa': ['01 Ajuda', '02 Alcântara', '08 Benfica', '18 Lumiar', '54 Alvalade', '58 Belém'],
    '10 Oeiras': ['02 Barcarena', '09 Porto Salvo'],
    '11 Sintra': ['02 Algueirão-Mem Martins', '05 Colares', '08 Rio de Mouro'],
  },
  '13 Porto': {
    '08 Matosinhos': ['12 Matosinhos e Leça da Palmeira'],
    '12 Porto': ['02 Bonfim', '03 Campanhã', '10 Paranhos', '11 Ramalde'],
    '17 Vila Nova de Gaia': ['02 Avintes', '04 Canidelo'],
  },
  '15 Setúbal': {
    '03 Almada': ['03 Costa da Caparica'],
    '12 Setúbal': ['05 São Sebastião', '08 Sado'],
  },
  '16 Viana do Castelo': {
    '07 Ponte de Lima': ['04 Arcozelo', '52 União de Cabaços e Fojo Lobal'],
    '09 Viana do Castelo': ['01 Afife', '11 Darque'],
  },
};

const codeOf = (entry: string) => entry.slice(0, 2);
const nameOf = (entry: string) => entry.slice(3);

export const DISTRICTS = Object.keys(DIVISIONS).map((district) => ({
  CD_DISTR: codeOf(district),
  DS_DISTR: nameOf(district),
}));

export const MUNICIPALITIES = Object.entries(DIVISIONS).flatMap(([district, municipalities]) =>
  Object.keys(municipalities).map((municipality) => ({
    CD_DISTR: codeOf(district),
    CD_CONC: codeOf(municipality),
    DS_CONC: nameOf(municipality),
  })),
);

export const PARISHES = Object.entries(DIVISIONS).flatMap(([district, municipalities]) =>
  Object.entries(municipalities).flatMap(([municipality, parishes]) =>
    parishes.map((parish) => ({
      CD_DISTR: codeOf(district),
      CD_CONC: codeOf(municipality),
      CD_FREG: codeOf(parish),
      DS_COMP: nameOf(parish),
    })),
  ),
);

/** Foreign postal codes have no second part. */
export const POSTAL_CODES = [
  ['1000-001', 'Lisboa'],
  ['1000-017', 'Lisboa'],
  ['1050-094', 'Lisboa'],
  ['1200-195', 'Lisboa'],
  ['1300-001', 'Lisboa'],
  ['1300-004', 'Lisboa'],
  ['1300-472', 'Lisboa'],
  ['1700-111', 'Lisboa'],
  ['2710-405', 'Sintra'],
  ['2750-310', 'Cascais'],
  ['2780-001', 'Oeiras'],
  ['2800-001', 'Almada'],
  ['2900-001', 'Setúbal'],
  ['3000-001', 'Coimbra'],
  ['3810-001', 'Aveiro'],
  ['4000-007', 'Porto'],
  ['4000-322', 'Porto'],
  ['4200-001', 'Porto'],
  ['4400-001', 'Vila Nova de Gaia'],
  ['4700-001', 'Braga'],
  ['7000-001', 'Évora'],
  ['8000-001', 'Faro'],
  ['28013', 'Madrid'],
  ['75011', 'Paris'],
].map(([CD_POSTAL, LOCALIDADE], index) => ({ ID: String(index + 1), CD_POSTAL, LOCALIDADE }));
