import type { Person } from '../../data/people';
import { perOrganisation, type Organisation } from '../../organisation';
import { inLanguage, type Call } from '../../route';
import { payrollOf } from '../record/payroll-data';
import type { Named } from './catalogue';

// Helpers of the expense procedures: settings, formats, and the search in look-up lists.

/** Expense settings. Tests change them, for example to an older `version`, or add an `iban`. */
export const expenseSettingsOf = perOrganisation(() => ({
  version: 301702,
  show_reason_exceeded: 'Y',
  show_ac_auto: 'Y',
}));

/** The account to which the salary is paid. */
export function bankOf(org: Organisation, employee: Person) {
  const { IBAN: iban = '', BIC_SWIFT: bic_swift = '' } = payrollOf(org, employee).record;
  return { nib: iban.startsWith('PT') ? iban.slice(4) : '', iban, bic_swift };
}

export const byId = <T extends { id: string }>(rows: T[], id: string | undefined) =>
  rows.find((row) => row.id === id);

export const nameOf = (call: Pick<Call, 'lang'>, row: Named | undefined) =>
  row ? inLanguage(call, ...row.name) : '';

export const described = (call: Pick<Call, 'lang'>, row: Named) => ({
  id: row.id,
  description: nameOf(call, row),
});

/** A stored day, such as "2026-03-14", in the organisation's date mask. */
export const inMask = ({ org }: Pick<Call, 'org'>, day = '') =>
  org.code === 'acme' ? day.split('-').reverse().join('-') : day;

/** Such as "12,50". */
export const asAmount = (amount: number) => amount.toFixed(2).replace('.', ',');

/** NaN if the text isn't a number, or is empty. */
export const readAmount = (text: string) => (text.trim() ? Number(text.replace(',', '.')) : NaN);

const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/**
 * Filters the rows of a look-up: by the id in the call, or otherwise by `pv_search` in their text.
 * Returns at most `pv_nr_records` rows.
 */
export function lookUp<T extends Record<string, unknown>>(
  call: Call,
  rows: T[],
  [idKey, textKey]: [keyof T, keyof T],
  id = call.param('pv_id'),
): T[] {
  if (id) return rows.filter((row) => row[idKey] === id);
  const search = plain(call.param('pv_search'));
  const found = rows.filter((row) => plain(String(row[textKey])).includes(search));
  return found.slice(0, Number(call.param('pv_nr_records')) || undefined);
}
