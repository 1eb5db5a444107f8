import { EVENT_CODES } from '../events/event-codes';

// The team screens know more codes than the personal calendar. Their replies hold each kind of
// extra work under its own key (`group`). Codes without one only have a CSS class.
const CONSULT_CODES: Partial<Record<string, { group?: string; class: string }>> = {
  ...EVENT_CODES,
  BHR: { ...EVENT_CODES.BHR, group: 'BolsaHoras' },
  IHT: { ...EVENT_CODES.IHT, group: 'IHT' },
  TRA: { ...EVENT_CODES.TRA, group: 'Viagem' },
  FER: { group: 'FreeDays', class: 'freeday' },
  DISPP: { group: 'DisponP', class: 'disp-planeado' },
  DISPC: { group: 'DisponC', class: 'disp-criado' },
  DISPA: { group: 'DisponA', class: 'disp-autorizado' },
  DISPE: { group: 'DisponE', class: 'disp-em-aut' },
  DISPN: { group: 'DisponN', class: 'disp-recusado' },
  ABSJ: { class: 'absence-unjustified' },
  ABSR: { class: 'absence-paid' },
  ABSN: { class: 'absence-notpaid' },
  HOLRES: { class: 'holiday-residual' },
  HOLRESNY: { class: 'holiday-residual-nextyear' },
};

const CODE_OF_GROUP = new Map(
  Object.entries(CONSULT_CODES).map(([code, row]) => [row?.group, code]),
);

/** The key of the code's records in a reply. The view has the code's label under the same key. */
export const getEventDesc = (code: string) => CONSULT_CODES[code]?.group ?? '';

export const getEventCode = (group: string) => CODE_OF_GROUP.get(group) ?? 'WORK';

export const getEventClass = (code: string) => CONSULT_CODES[code]?.class ?? '';
