import { approvalsOf, mayReadProcess, type Model, type Process } from '../../approvals';
import { employeeOf } from '../../params';
import { Envelope, inLanguage, refusal, type Call, type Row } from '../../route';

// How every part of the record takes a proposed change, and gives it back while it waits.

export type Texts = (call: Call, row: Row) => object;

/** A write refuses in its first record, inside a reply that succeeds; a member's save does not. */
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

/** The named employee's pending rows, or the one with the named id. */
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

/** The documents sent take the place of those that an open request had. */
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
