import type { Additions, DomainRow, FieldOverrides } from '../../additions';
import { approvalsOf, type Process } from '../../approvals';
import type { Person } from '../../data/people';
import type { Organisation } from '../../organisation';
import type { Text } from '../../route';
import { dayFromToday, hoursAgo, samplePdf, sampleScan } from '../../seeds';
import { ADVANCE_MODEL, advancesOf, newAdvance, type Advance } from './advances';
import { asAmount, bankOf } from './answers';
import { addTravel, closeTravel, LEG_TYPES, TRAVEL_MODEL, TRAVEL_STATES } from './travels';
import { travelsOf, type Travel } from './travels';

const LISBON = '9';

/** Zone, reason and rating of Beatriz's past travels, the oldest first. */
const PAST: [zone: string, reason: string, rating: string][] = [
  ['12', 'Acolhimento', '4'],
  ['13', 'Auditoria', '3'],
  ['14', 'Congresso', '5'],
  ['12', 'Formação', '4'],
  ['16', 'Feira', '2'],
  ['12', 'Visita a cliente', ''],
  ['15', 'Seminário', '5'],
  ['13', 'Inventário', '1'],
  ['17', 'Feira', '4'],
  ['12', 'Reunião anual', '3'],
  ['18', 'Formação', '5'],
  ['13', 'Visita à obra', '4'],
  ['14', 'Visita a cliente', '4'],
  ['12', 'Auditoria', ''],
];

/** An open travel from Lisbon and back two days later, with a hotel and a lunch. */
export function sampleTravel(
  org: Organisation,
  employee: Person,
  [zone, reason, inDays]: [zone: string, reason: string, inDays: number],
  more: Partial<Travel> = {},
): Travel {
  const { nextId } = travelsOf(org);
  const [first, last] = [dayFromToday(inDays), dayFromToday(inDays + 2)];
  const travel = addTravel(org, employee, { reason, costCentre: '20', ...more });
  const leg = (type: string, from: string, to: string, day: string, hours: string[]) => ({
    ...{ id: nextId(), type, from, to },
    ...{ start: day, end: day, startHour: hours[0], endHour: hours[1] },
  });
  const expense = (item: string, value: number, notes = '') => ({
    ...{ id: nextId(), item, day: first, bought: '', quantity: '1', value: asAmount(value) },
    ...{ currency: '44', rate: '1', invoice: '', nif: '', invoicedBy: 'AC', chargedTo: '' },
    notes,
    colleagues: [],
  });
  travel.legs = [
    leg('I', LISBON, zone, first, ['07:30', '10:00']),
    leg('V', zone, LISBON, last, ['18:00', '20:30']),
  ];
  travel.expenses = [expense('34', Number(zone) * 12, 'Duas noites'), expense('31', 18.4)];
  return travel;
}

function seed(org: Organisation): void {
  const [beatriz, rui, manuel] = ['beatriz', 'rui', 'manuel'].map((login) => org.person(login)!);
  const approvals = approvalsOf(org);
  const approve = (process: Process<object>, daysAgo: number) =>
    approvals.end(process, 'APR', manuel, '', hoursAgo(daysAgo * 24));
  const documents = () => [
    samplePdf('bilhete.pdf', 'Bilhete de ida e volta'),
    sampleScan('reserva.png', 'Reserva do hotel'),
  ];
  const { iban, bic_swift: bic } = bankOf(org, beatriz);
  const advance = (value: number, more: Partial<Advance> = {}) =>
    newAdvance(org, beatriz, { value, iban, bic, ...more });
  const ask = (asked: Advance, daysAgo: number) => {
    advancesOf(org).all.push(asked);
    return (asked.process = approvals.propose({
      model: ADVANCE_MODEL,
      employee: beatriz,
      change: {},
      key: asked.id,
      comments: asked.reason,
      at: hoursAgo(daysAgo * 24),
    }));
  };
  const days = (first: number, last: number) => ({
    start: dayFromToday(first),
    end: dayFromToday(last),
  });

  approve(ask(advance(100, { ...days(-14, -10), reason: 'Visita a Londres' }), 20), 18);
  approve(ask(advance(40, { ...days(-6, -6), type: '6', reason: 'Material' }), 9), 8);
  ask(advance(150.5, { ...days(9, 11), reason: 'Feira de outono' }), 1);

  PAST.forEach(([zone, reason, rating], index) => {
    const daysAgo = (PAST.length - index) * 24;
    const more = {
      rating,
      project: index % 3 ? '30' : '',
      documents: index % 2 ? documents() : [],
    };
    const travel = sampleTravel(org, beatriz, [zone, reason, -daysAgo], more);
    approve(closeTravel(org, travel, beatriz, hoursAgo((daysAgo + 9) * 24)), daysAgo + 7);
  });

  const queued = sampleTravel(org, beatriz, ['13', 'Auditoria', 12], { queued: true });
  closeTravel(org, queued, beatriz, hoursAgo(50));
  const congress = sampleTravel(org, beatriz, ['14', 'Congresso', 20], {
    project: '30',
    notes: 'Apresentação no segundo dia.',
    advance: advance(200, days(20, 22)),
    documents: documents(),
  });
  closeTravel(org, congress, beatriz, hoursAgo(26));

  sampleTravel(org, beatriz, ['16', 'Feira', 55]);
  sampleTravel(org, beatriz, ['12', 'Visita à obra', 34], {
    project: '31',
    advance: advance(120, days(34, 36)),
    documents: documents(),
  });

  const training = sampleTravel(org, rui, ['15', 'Formação', 16], { documents: documents() });
  closeTravel(org, training, rui, hoursAgo(5));
}

const asDomain = (texts: Record<string, Text>) =>
  Object.entries(texts).map(([value, text]): DomainRow => [value, ...text]);

/** The client doesn't show these labels: "emotions" makes it show ratings as faces, not stars. */
function ratingByFaces(): FieldOverrides {
  const faces = () => ({ label: { pt: 'emotions', en: 'emotions' } });
  return {
    FenwaExpenses_Travel_Set_Rating: { classification: faces() },
    FenwaExpensesViagensAbertoMobile: { classificationIcon: faces() },
    FenwaExpensesViagensFechadasoMobile: { classificationIcon: faces() },
    FenwaExpensesViagensConcluidasMobile: { classificationIcon: faces() },
  };
}

export const additions: Additions = (org) => ({
  models: [ADVANCE_MODEL, TRAVEL_MODEL],
  domains: {
    PAY_EXP_TRAVEL_DISPLACEMENTS_TYPE: asDomain(LEG_TYPES),
    PAY_EXP_TRAVEL_STATUS: asDomain(TRAVEL_STATES),
  },
  fieldRules: org.code === 'beta' ? ratingByFaces() : {},
  seed: () => seed(org),
});
