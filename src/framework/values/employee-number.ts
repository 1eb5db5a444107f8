import { asText } from './texts';

/**
 * Normalises an employee's number, to compare it or to use it as a key, since servers send both
 * 1007 and "01007". In requests, send the number as it came.
 */
export function employeeKey(employee: unknown): string {
  const text = asText(employee).trim();
  return /^\d+$/.test(text) ? text.replace(/^0+(?=\d)/, '') : text;
}

export function sameEmployee(one: unknown, other: unknown): boolean {
  return employeeKey(one) === employeeKey(other);
}

/** Joins the lists without duplicates: "1007" and "01007" are the same employee. */
export function joinEmployees(first: readonly string[], second: readonly string[]): string[] {
  return [
    ...new Map([...first, ...second].reverse().map((one) => [employeeKey(one), one])).values(),
  ].reverse();
}

/** The employee's entry, whether its key is "1007" or "01007". */
export function partOf<T>(parts: Record<string, T> | undefined, employee: string): T | undefined {
  if (!parts || Object.hasOwn(parts, employee)) return parts?.[employee];
  return Object.entries(parts).find(([key]) => sameEmployee(key, employee))?.[1];
}
