import { mayReadProcess, type Process } from '../../approvals';
import { mayActFor, type Person } from '../../data/people';
import { employeeOf } from '../../params';
import { Raw, refuse, type Call } from '../../route';
import { readDay } from '../time/days';
import { byId } from './answers';

// What the procedures of advances and travels share.

interface Owned {
  id: string;
  employee: Person;
  process?: Process<object>;
}

/** The employee in the call. In these procedures "" means the signed-in user. */
export const employeeOrUser = (call: Call) =>
  employeeOf(call, call.param('pv_cad_nre') || call.user.code);

/** The record with that id, for its employee, those in charge of them, and its approvers. */
export function readable<T extends Owned>(call: Call, records: T[], id: string): T {
  const record = byId(records, id);
  if (!record) throw refuse(call, 'O registo já não existe.', 'The record no longer exists.');
  if (mayActFor(call, record.employee.code)) return record;
  if (record.process && mayReadProcess(call, record.process)) return record;
  throw refuse(call, 'Não tem acesso a este registo.', 'You have no access to this record.');
}

/** Like `readable`, but refuses an approver who isn't in charge of the employee. */
export function changeable<T extends Owned>(call: Call, records: T[], id: string): T {
  const record = readable(call, records, id);
  employeeOf(call, record.employee.code);
  return record;
}

export const dayOrNone = (call: Call, text: string) => text && readDay(call, text);

/** Makes the browser save the file, and not open it in place of the current page. */
export function asDownload(call: Call, name: string, type: string, content: Buffer): Raw {
  call.reply.header('Content-Disposition', `attachment; filename="${name}"`);
  return new Raw(content, type);
}
