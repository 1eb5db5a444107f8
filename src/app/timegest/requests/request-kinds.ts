/** The kinds of request in the order in which they are offered: view key, and name of the template. */
export const REQUEST_KINDS = [
  ['ferias', 'addHolidays'],
  ['ausencias', 'addAbsence'],
  ['trabSuplementar', 'addExtrawork'],
  ['bHrs', 'addBhrs'],
  ['tasks', 'addTask'],
  ['trocaHorario', 'addTrocaHor'],
  ['marcacoes', 'addMarcacoes'],
] as const;

// Public API: organisations' own screens use these.

export type RequestKind = (typeof REQUEST_KINDS)[number][0];
