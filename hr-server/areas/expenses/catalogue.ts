import type { Text } from '../../route';

// The choices that employees of both organisations have for their expenses and travels.

/** `rate` is the value of one unit in euros. */
export const CURRENCIES = [
  { id: '44', code: 'EUR', rate: 1 },
  { id: '1', code: 'USD', rate: 0.92 },
  { id: '2', code: 'GBP', rate: 1.17 },
  { id: '3', code: 'BRL', rate: 0.17 },
  { id: '4', code: 'CHF', rate: 1.05 },
];

export const EURO = CURRENCIES[0];

export interface Named {
  id: string;
  name: Text;
}

export const PAYMENT_TYPES: (Named & { type: string })[] = [
  { id: '1', type: 'T', name: ['Transferência bancária', 'Bank transfer'] },
  { id: '2', type: 'A', name: ['Pago pela empresa', 'Paid by the company'] },
  { id: '3', type: 'CC', name: ['Cartão de crédito', 'Credit card'] },
  { id: '4', type: 'CF', name: ['Cartão de frota', 'Fleet card'] },
  { id: '5', type: 'CP', name: ['Cartão pré-pago', 'Prepaid card'] },
  { id: '6', type: 'C', name: ['Numerário', 'Cash'] },
];

export const CONTEXTS: (Named & { kind: string })[] = [
  { id: 'c1', kind: 'DG', name: ['Refeições', 'Meals'] },
  { id: 'c2', kind: 'DG', name: ['Alojamento', 'Lodging'] },
  { id: 'c3', kind: 'DG', name: ['Transportes', 'Transport'] },
  { id: 'c4', kind: 'KM', name: ['Quilómetros', 'Mileage'] },
  { id: 'c5', kind: 'AC', name: ['Ajudas de custo', 'Allowances'] },
  { id: 'c6', kind: 'SD', name: ['Subsídio de deslocação', 'Travel subsidy'] },
  { id: 'c7', kind: 'TRV', name: ['Pacote de viagem', 'Travel package'] },
  { id: 'c8', kind: 'AD', name: ['Adiantamentos', 'Advances'] },
];

/** The default settings of an expense type: which details its expenses have. */
export const USUAL_FLAGS = {
  ADD_EMPLOYEES: 'N',
  ADD_GUESTS: 'N',
  VLD_NIF: '',
  VLD_NR_DOC: '',
  VLD_LICENSE_PLATE: 'N',
  NEEDS_VEHICLE: 'N',
  KM_TYPE: '',
};

export interface Item extends Named {
  context: string;
  flags?: Partial<typeof USUAL_FLAGS>;
  /** Euros per kilometre or per day. */
  price?: number;
}

const SHARED_MEAL = { ADD_EMPLOYEES: 'S', ADD_GUESTS: 'S' };

export const ITEMS: Item[] = [
  { id: '31', context: 'c1', name: ['Almoço', 'Lunch'], flags: { ...SHARED_MEAL, VLD_NIF: 'M' } },
  { id: '32', context: 'c1', name: ['Jantar', 'Dinner'], flags: SHARED_MEAL },
  { id: '33', context: 'c1', name: ['Pequeno-almoço', 'Breakfast'] },
  { id: '34', context: 'c2', name: ['Hotel', 'Hotel'], flags: { VLD_NR_DOC: 'M' } },
  { id: '35', context: 'c3', name: ['Táxi', 'Taxi'], flags: { VLD_NIF: 'ND', VLD_NR_DOC: 'ND' } },
  { id: '36', context: 'c3', name: ['Comboio', 'Train'] },
  { id: '37', context: 'c3', name: ['Avião', 'Flight'] },
  { id: '38', context: 'c3', name: ['Portagens', 'Tolls'], flags: { VLD_LICENSE_PLATE: 'S' } },
  {
    id: '41',
    context: 'c4',
    name: ['Percurso livre', 'Free route'],
    flags: { KM_TYPE: 'K' },
    price: 0.4,
  },
  {
    id: '42',
    context: 'c4',
    name: ['Percurso habitual', 'Usual route'],
    flags: { KM_TYPE: 'I', NEEDS_VEHICLE: 'S' },
    price: 0.4,
  },
  { id: '51', context: 'c5', name: ['Diária no país', 'Day at home'], price: 62.75 },
  { id: '52', context: 'c5', name: ['Diária no estrangeiro', 'Day abroad'], price: 148.91 },
];

export const ADVANCE_TYPES: (Named & { askNib: 'S' | 'N' })[] = [
  { id: '5', name: ['Viagem', 'Travel'], askNib: 'S' },
  { id: '6', name: ['Caixa', 'Petty cash'], askNib: 'N' },
];

export const GROUP_TYPES = { division: '1', costCentre: '2', project: '3' };

/** Divisions, the cost centres below them, and projects. */
export const GROUPS: (Named & { type: string; parent?: string })[] = [
  { id: '10', type: '1', name: ['Lisboa', 'Lisbon'] },
  { id: '11', type: '1', name: ['Porto', 'Porto'] },
  { id: '20', type: '2', parent: '10', name: ['Vendas', 'Sales'] },
  { id: '21', type: '2', parent: '10', name: ['Formação', 'Training'] },
  { id: '22', type: '2', parent: '11', name: ['Produção', 'Production'] },
  { id: '30', type: '3', name: ['Feira de outono', 'Autumn fair'] },
  { id: '31', type: '3', name: ['Expansão a norte', 'Northern expansion'] },
];

/** `country` is the id in `data/places.ts`. */
export const ZONES: (Named & { country: string })[] = [
  { id: '9', country: '1', name: ['Lisboa', 'Lisbon'] },
  { id: '12', country: '1', name: ['Porto', 'Porto'] },
  { id: '13', country: '1', name: ['Faro', 'Faro'] },
  { id: '14', country: '2', name: ['Madrid', 'Madrid'] },
  { id: '15', country: '2', name: ['Barcelona', 'Barcelona'] },
  { id: '16', country: '3', name: ['Paris', 'Paris'] },
  { id: '17', country: '4', name: ['Berlim', 'Berlin'] },
  { id: '18', country: '5', name: ['Londres', 'London'] },
  { id: '19', country: '5', name: ['Edimburgo', 'Edinburgh'] },
  { id: '20', country: '6', name: ['São Paulo', 'São Paulo'] },
  { id: '21', country: '7', name: ['Luanda', 'Luanda'] },
  { id: '22', country: '8', name: ['Praia', 'Praia'] },
  { id: '23', country: '9', name: ['Maputo', 'Maputo'] },
  { id: '24', country: '10', name: ['Luxemburgo', 'Luxembourg'] },
];

export const ITINERARIES: (Named & { kms: number })[] = [
  { id: '3', name: ['Lisboa - Porto', 'Lisbon - Porto'], kms: 313 },
  { id: '4', name: ['Lisboa - Faro', 'Lisbon - Faro'], kms: 278 },
  { id: '5', name: ['Lisboa - Setúbal', 'Lisbon - Setúbal'], kms: 48.5 },
];

export const VEHICLES = [
  { id: '7', owner: 'beatriz', plate: '12-AB-34', brand: 'Verde', type: 'L' },
  { id: '8', owner: 'manuel', plate: '56-CD-78', brand: 'Azul', type: 'L' },
  { id: '9', owner: 'manuel', plate: '90-EF-12', brand: 'Rubi', type: 'M' },
];

export const CARDS = [
  { id: '8', owner: 'beatriz', type: 'CC', number: '•••• 1234' },
  { id: '9', owner: 'beatriz', type: 'CF', number: '•••• 5678' },
  { id: '10', owner: 'beatriz', type: 'CP', number: '•••• 9012' },
  { id: '11', owner: 'manuel', type: 'CC', number: '•••• 3456' },
];

/** The types that each person uses most, by login. */
export const FAVOURITES: Record<string, string[]> = {
  beatriz: ['31', '34', '35', '41'],
  rui: ['31', '35'],
  emma: ['32', '36'],
};
