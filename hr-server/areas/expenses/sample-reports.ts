import { readFileSync } from 'node:fs';
import type { Additions, FieldOverrides } from '../../additions';
import type { Organisation } from '../../organisation';
import { dayFromToday, hoursAgo, samplePdf } from '../../seeds';
import { bankOf, byId } from './answers';
import { ITEMS } from './catalogue';
import { newLine, REPORT_MODEL, reportsOf, submitReport } from './reports';
import type { Line, Report } from './reports';

const RECEIPT = readFileSync(new URL('sample-receipt.png', import.meta.url));

const photo = (name: string) => ({ name, description: name, type: 'image/png', content: RECEIPT });

/** The id of the expense type, how many days ago the expense was, and further values. */
type SampleLine = [item: string, daysAgo: number, more: Partial<Line>];

function addReport(org: Organisation, login: string, lines: SampleLine[]): Report {
  const { all, nextId } = reportsOf(org);
  const groups = { division: '10', costCentre: '20', project: '' };
  const report: Report = {
    id: nextId(),
    employee: org.person(login)!.code,
    status: 'OPEN',
    paymentType: 'T',
    ...groups,
    lines: lines.map(([item, daysAgo, more]) => {
      const { context, price: cost = 0 } = byId(ITEMS, item)!;
      const start = dayFromToday(-daysAgo);
      return newLine(nextId(), { context, item, cost, start, ...groups, ...more });
    }),
    stays: [],
  };
  all.push(report);
  return report;
}

function seed(org: Organisation): void {
  const london = { start: dayFromToday(-13), end: dayFromToday(-11) };
  const lunch = {
    cost: 48.6,
    nif: '999999990',
    invoice: 'FS 1/412',
    colleagues: ['1008', '1009'],
    guests: 'Joana Cliente',
    project: '30',
    notes: 'Almoço de preparação da feira.',
    receipt: photo('fatura-almoco.png'),
  };
  const hotel = {
    cost: 96,
    quantity: 2,
    currency: '2',
    rate: 1.15,
    invoice: 'INV-2291',
    receipt: samplePdf('hotel.pdf', 'Hotel Sample', ['2 nights', '192.00 GBP']),
  };
  addReport(org, 'beatriz', [
    ['31', 2, lunch],
    ['42', 4, { itinerary: '3', quantity: 313, vehicle: '7' }],
    ['41', 6, { freeItinerary: 'Sede - Sintra - Sede', quantity: 62.5, plate: '77-ZX-01' }],
    ['34', 11, hotel],
    ['52', 13, { ...london, quantity: 3, startHour: '07:30', endHour: '21:00' }],
  ]).stays.push({ id: reportsOf(org).nextId(), country: '5', zone: '18', nights: '2', ...london });

  addReport(org, 'emma', [
    ['32', 3, { cost: 31.9, notes: 'Dinner after the workshop.', receipt: photo('dinner.png') }],
    ['36', 3, { cost: 26.85, quantity: 2, notes: 'To Porto and back.' }],
  ]);

  const waiting = addReport(org, 'emma', [
    ['35', 20, { cost: 14.2, receipt: photo('taxi.png') }],
    ['34', 21, { cost: 88, invoice: 'FT 7/105', receipt: samplePdf('hotel.pdf', 'Hotel Amostra') }],
    ['33', 20, { cost: 6.4 }],
  ]);
  waiting.submitted = {
    start: dayFromToday(-21),
    end: dayFromToday(-20),
    reason: 'Visit to the Faro office.',
    account: bankOf(org, org.person('emma')!).iban,
    card: '',
    advances: [],
  };
  submitReport(org, waiting, undefined, hoursAgo(52));

  const disputed = addReport(org, 'tiago', [
    ['34', 9, { cost: 612.4, quantity: 2, receipt: samplePdf('hotel.pdf', 'Hotel Amostra') }],
    ['35', 8, { cost: 22.5, receipt: photo('taxi.png') }],
    ['32', 8, { cost: 74, rejected: 'Sem fatura.' }],
  ]);
  disputed.submitted = {
    ...waiting.submitted,
    start: dayFromToday(-9),
    end: dayFromToday(-8),
    reason: 'Feira do setor, no Porto.',
    account: bankOf(org, org.person('tiago')!).iban,
  };
  submitReport(org, disputed, undefined, hoursAgo(30));
}

/**
 * The client asks for an IBAN in place of a NIB if the view's `view` mode has the key `iban`. The
 * shipped view has that key only in its other modes. This entry replaces it there, so it must be
 * complete.
 */
const byIban = (): FieldOverrides => ({
  FenwaExpensesRelatorioMobile: {
    iban: {
      label: { pt: 'IBAN', en: 'IBAN' },
      ...{ visible: true, editable: true, required: true, maxLength: '34', type: '2' },
    },
    nib: { visible: false, editable: false },
  },
});

export const additions: Additions = (org) => ({
  models: [REPORT_MODEL],
  fieldRules: org.code === 'acme' ? byIban() : {},
  seed: () => seed(org),
});
