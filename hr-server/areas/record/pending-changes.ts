import { approvalsOf, mayReadProcess, type Model, type Process } from '../../approvals';
import { employeeOf } from '../../params';
import { Envelope, inLanguage, refusal, type Call, type Row } from '../../route';

// Stores proposed changes to an employee's record, and returns them while they're pending.

export type Texts = (call: Call, row: Row) => object;

/**
 * Creates a refusal. Most of these procedures send it as a successful reply whose record has status
 * 0. Only when saving a household member does the envelope itself have status 0.
 */
export function declined(call: Call, pt: string, en: string): Envelope {
  const text = inLanguage(call, pt, en);
  const inEnvelope = /set_prt_agregados/i.test(call.request.url);
  return inEnvelope ? refusal(text) : new Envelope(1, [{ status: 0, text }]);
}

const saved = (call: Call, { change }: Process) => ({
  status: 1,
  id: change['ID'],
  text: inLanguage(
    call,
    'Pedido enviado. Fica por aprovar.',
    'Request sent. It now awaits approval.',
  ),
});

export function pendingOf(call: Call, models: Model[], employee = employeeOf(call)): Process[] {
  return approvalsOf(call.org)
    .pending(...models)
    .filter((process) => process.employee === employee);
}

/** The pending rows of the employee in the call, or only the one with the id `pv_id`. */
export function pendingRows(call: Call, models: Model[], texts: Texts) {
  const named = approvalsOf(call.org)
    .pending(...models)
    .filter(({ change }) => change['ID'] === call.param('pv_id'));
  for (const process of named) {
    if (!mayReadProcess(call, process)) employeeOf(call, process.employee.code);
  }
  return (call.param('pv_id') ? named : pendingOf(call, models)).map((process) => ({
    ...texts(call, process.change),
    WF_PROC_ID: String(process.id),
    FILE_DESC: process.documents.at(-1)?.description ?? '',
  }));
}

/** Proposes a change, or replaces the change and the documents of the request `open`. */
export function propose(call: Call, model: Model, change: Row, open?: Process) {
  const proof = inLanguage(call, 'Comprovativo de subsídio escolar', 'Proof for school allowance');
  const attached = (part: string, description: string) =>
    call.files(part).map(({ name, type, content }) => ({ name, type, content, description }));
  const documents = [
    ...attached('parr_file_sesc', proof),
    ...attached('parr_file_just', call.param('pv_desc_file')),
  ];
  const proposal = { model, employee: employeeOf(call), by: call.user, change, documents };
  return saved(call, approvalsOf(call.org).propose(proposal, open));
}
