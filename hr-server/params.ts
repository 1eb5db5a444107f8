import { holdsRequestOf } from './approvals';
import { mayActFor, type Person } from './data/people';
import { refuse, type Call, type Envelope, type Row } from './route';

// How the procedures of all areas read their parameters and send their rows.

/** Creates a refusal, for procedures that send it in another form than `refuse` does. */
export type Decline = (call: Call, pt: string, en: string) => Envelope;

/**
 * The employee in the call. Refuses unless the caller is in charge of them, or reads their data to
 * decide on a request.
 */
export function employeeOf(
  call: Call,
  code = call.param('pv_cad_nre') || call.param('pv_nre'),
): Person {
  const isRead = /^[^?]*\.get_/i.test(call.request.url);
  const isAllowed = mayActFor(call, code) || (isRead && holdsRequestOf(call, code));
  const employee = isAllowed && call.org.person(code);
  if (employee) return employee;
  throw refuse(call, 'Não tem acesso a este colaborador.', 'You have no access to this employee.');
}

/** A list as the database sends it: "" if it's empty, and a single row without an array. */
export const asListed = (rows: object[]) => (rows.length > 1 ? rows : (rows[0] ?? ''));

/** Reads parameters. `keys` maps their names without "pv_" to stored keys; "dt_…" are dates. */
export function readParams(call: Call, keys: Record<string, string>, decline?: Decline): Row {
  const entries = Object.entries(keys).map(([name, key]) => {
    const value = call.param(`pv_${name}`);
    return [key, value && name.startsWith('dt_') ? storedDate(call, value, decline) : value];
  });
  return Object.fromEntries(entries);
}

/** Converts a date in either organisation's mask to "1988-03-14". */
export function storedDate(call: Call, text: string, decline: Decline = refuse): string {
  const parts = text.split(/[-/.]/);
  const date = (parts[0].length === 4 ? parts : parts.reverse()).join('-');
  if (/^\d{4}-\d\d-\d\d$/.test(date)) return date;
  throw decline(call, `A data ${text} não é válida.`, `The date ${text} is not valid.`);
}
