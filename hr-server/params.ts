import { holdsRequestOf } from './approvals';
import { mayActFor, type Person } from './data/people';
import { refuse, type Call, type Envelope, type Row } from './route';

// What the procedures of every area do with their parameters and their rows.

/** How a procedure says no, where that is not `refuse`. */
export type Decline = (call: Call, pt: string, en: string) => Envelope;

/** The employee whom the call names. It refuses one who is not in the caller's charge, but for an approver's read. */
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

/** The database's way with a list: "" for no row, and one row without a list around it. */
export const asListed = (rows: object[]) => (rows.length > 1 ? rows : (rows[0] ?? ''));

/** `keys` gives the stored key of each parameter, "pv_" left out. Those named "dt_…" are dates. */
export function readParams(call: Call, keys: Record<string, string>, decline?: Decline): Row {
  const entries = Object.entries(keys).map(([name, key]) => {
    const value = call.param(`pv_${name}`);
    return [key, value && name.startsWith('dt_') ? storedDate(call, value, decline) : value];
  });
  return Object.fromEntries(entries);
}

/** "1988-03-14", from either organisation's mask. */
export function storedDate(call: Call, text: string, decline: Decline = refuse): string {
  const parts = text.split(/[-/.]/);
  const date = (parts[0].length === 4 ? parts : parts.reverse()).join('-');
  if (/^\d{4}-\d\d-\d\d$/.test(date)) return date;
  throw decline(call, `A data ${text} não é válida.`, `The date ${text} is not valid.`);
}
