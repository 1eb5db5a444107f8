import { approvalsOf, mayReadProcess } from '../../approvals';
import { mayActFor } from '../../data/people';
import { asListed, employeeOf } from '../../params';
import { Envelope, inLanguage, procedures, Raw, refuse, rest, type Call } from '../../route';
import { byId } from './answers';
import { PAYMENT_TYPES, ZONES } from './catalogue';
import { USUAL_GROUPS } from './look-ups';
import { optionalDay, readLine, requireOrder } from './read-line';
import { approvalLineRow, headerRow, openReportRow } from './report-rows';
import { openReportOf, processOf, reportsOf, submitReport, type Report } from './reports';

const saved = (call: Call, id: string, pt: string, en: string) =>
  new Envelope(1, [inLanguage(call, pt, en)], id);

const gone = (call: Call) =>
  refuse(call, 'O registo já não existe.', 'The record no longer exists.');

/** The open report that `fits`, if the caller may change it. */
function openReport(call: Call, fits: (report: Report) => boolean): Report {
  const report = reportsOf(call.org).all.find((one) => one.status === 'OPEN' && fits(one));
  if (report && mayActFor(call, report.employee)) return report;
  throw refuse(call, 'O relatório já não está aberto.', 'The report is no longer open.');
}

/** A report may be read by its employee, those in charge of them, and its approvers. */
function readableReport(call: Call, fits: (report: Report) => boolean): Report {
  const report = reportsOf(call.org).all.find(fits);
  const process = report && processOf(call.org, report);
  if (report && (process ? mayReadProcess(call, process) : mayActFor(call, report.employee))) {
    return report;
  }
  throw gone(call);
}

const withId = (call: Call, name: string) => (report: Report) => report.id === call.param(name);

function paymentTypeOf(call: Call, name: string): string {
  if (PAYMENT_TYPES.some(({ type }) => type === call.param(name))) return call.param(name);
  throw refuse(call, 'Escolha o tipo de pagamento.', 'Choose the payment type.');
}

/** Saves an expense. Creates a report for it if the employee has no open one. */
function saveLine(call: Call) {
  const reports = reportsOf(call.org);
  const employee = employeeOf(call).code;
  const open = call.param('pv_header_id')
    ? openReport(call, (one) => one.employee === employee && withId(call, 'pv_header_id')(one))
    : openReportOf(call.org, employee);
  const paymentType = paymentTypeOf(call, 'pv_tipo_pagamento');
  const id = call.param('pv_expense_id');
  if (id && !byId(open?.lines ?? [], id)) throw gone(call);
  const line = readLine(call, id || reports.nextId(), paymentType);
  const report: Report = open ?? {
    id: reports.nextId(),
    employee,
    status: 'OPEN',
    paymentType,
    division: line.division || USUAL_GROUPS.division.id,
    costCentre: line.costCentre,
    project: line.project,
    lines: [],
    stays: [],
  };
  if (!open) reports.all.push(report);
  put(report.lines, line);
  return saved(call, line.id, 'Despesa gravada.', 'Expense saved.');
}

function saveStay(call: Call) {
  const report = openReport(call, withId(call, 'pv_id_exp_header'));
  const id = call.param('pv_id');
  if (id && !byId(report.stays, id)) throw gone(call);
  const stay = {
    id: id || reportsOf(call.org).nextId(),
    country: call.param('pv_id_country'),
    zone: call.param('pv_id_zone'),
    start: optionalDay(call, 'pv_d_start'),
    end: optionalDay(call, 'pv_d_end'),
    nights: call.param('pv_nr_days'),
  };
  requireOrder(call, stay.start, stay.end);
  if (byId(ZONES, stay.zone)?.country !== stay.country) {
    throw refuse(call, 'Escolha uma zona desse país.', 'Choose a zone of that country.');
  }
  if (!/^\d+$/.test(stay.nights)) {
    throw refuse(call, 'O número de noites não é válido.', 'The number of nights is not valid.');
  }
  put(report.stays, stay);
  return saved(call, stay.id, 'Deslocação gravada.', 'Stay saved.');
}

function submit(call: Call) {
  const report = openReport(call, withId(call, 'pv_header_id'));
  const paymentType = paymentTypeOf(call, 'pv_payment_type');
  const submitted = {
    start: optionalDay(call, 'pv_d_start'),
    end: optionalDay(call, 'pv_d_end'),
    reason: call.param('pv_obs'),
    account: (call.param('pv_iban') || call.param('pv_nib')).replaceAll(' ', ''),
    card: call.param('pv_pay_exp_card_id'),
    advances: call.list('parr_advancement'),
  };
  if (report.hasGrown) {
    throw refuse(
      call,
      'Foram devolvidas despesas a este relatório. Confira-o antes de o submeter.',
      'Expenses have been returned to this report. Check it before you submit it.',
    );
  }
  if (!report.lines.length) {
    throw refuse(call, 'O relatório não tem despesas.', 'The report has no expenses.');
  }
  requireOrder(call, submitted.start, submitted.end);
  if (paymentType === 'T' && !/^([a-z]{2}\d\d[a-z\d]{11,30}|\d{21})$/i.test(submitted.account)) {
    throw refuse(call, 'A conta bancária não é válida.', 'The bank account is not valid.');
  }
  Object.assign(report, {
    submitted,
    paymentType,
    division: call.param('pv_division'),
    costCentre: call.param('pv_cost_center'),
    project: call.param('pv_project'),
  });
  submitReport(call.org, report, call.user);
  return saved(
    call,
    report.id,
    'Relatório submetido. Fica por aprovar.',
    'Report submitted. It now awaits approval.',
  );
}

function removeFrom(list: 'lines' | 'stays') {
  return (call: Call) => {
    const isMeant = ({ id }: { id: string }) => id === call.param('pv_id');
    const rows = openReport(call, (report) => report[list].some(isMeant))[list];
    rows.splice(rows.findIndex(isMeant), 1);
    return { text: inLanguage(call, 'Registo removido.', 'Record removed.') };
  };
}

/** Rejecting every line rejects the report. */
function rejectLines(call: Call) {
  const report = readableReport(call, withId(call, 'pv_exp_header_id'));
  const process = processOf(call.org, report);
  if (!process || !approvalsOf(call.org).waitingFor(call.user).includes(process)) {
    throw refuse(
      call,
      'O relatório não aguarda a sua decisão.',
      'The report does not wait for you.',
    );
  }
  const comment = call.param('pv_rej_comment');
  for (const line of report.lines) {
    line.rejected = call.list('parr_exp_lines_id').includes(line.id) ? comment : undefined;
  }
  if (report.lines.some((line) => line.rejected === undefined)) {
    return { text: inLanguage(call, 'Linhas rejeitadas', 'Lines rejected') };
  }
  approvalsOf(call.org).end(process, 'REJ', call.user, comment);
  return { text: 'HEADER_REJECTED' };
}

function put<T extends { id: string }>(rows: T[], row: T): void {
  const index = rows.findIndex(({ id }) => id === row.id);
  rows[index < 0 ? rows.length : index] = row;
}

export const routes = [
  ...procedures('pay_exp_json', {
    get_current_header: (call) => {
      const report = openReportOf(call.org, employeeOf(call).code);
      if (!report) return {};
      report.hasGrown = false;
      return openReportRow(call, report);
    },
    set_expenses_mobile: saveLine,
    set_expenses_countries: saveStay,
    set_header: submit,
    del_expenses: removeFrom('lines'),
    del_pay_exp_expenses_countries: removeFrom('stays'),
    get_exp_header_json: (call) => ({
      EXPENSES: headerRow(call, readableReport(call, withId(call, 'pv_id'))),
    }),
    get_exp_lines_json: (call) => {
      const { lines } = readableReport(call, withId(call, 'pv_header_id'));
      return { EXPENSES: asListed(lines.map((line) => approvalLineRow(call, line))) };
    },
    reject_lines_sub: rejectLines,
  }),
  rest('GET', 'despesas/recibos/:line', (call) => {
    const lineOf = (report: Report) => byId(report.lines, call.param('line'));
    const receipt = lineOf(readableReport(call, (report) => !!lineOf(report)))?.receipt;
    return receipt ? new Raw(receipt.content, receipt.type) : gone(call);
  }),
];
