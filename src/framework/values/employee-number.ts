import { asText } from './texts';

/**
 * What an employee's number is kept and compared by: one server list says 1007, another "01007".
 * Requests take the number as it came.
 */
export function employeeKey(employee: unknown): string {
  const text = asText(employee).trim();
  return /^\d+$/.test(text) ? text.replace(/^0+(?=\d)/, '') : text;
}

export function sameEmployee(one: unknown, other: unknown): boolean {
  return employeeKey(one) === employeeKey(other);
}

/** The employees of both lists, each once and in that order. */
export function joinEmployees(first: readonly string[], second: readonly string[]): string[] {
  return [
    ...new Map([...first, ...second].reverse().map((one) => [employeeKey(one), one])).values(),
  ].reverse();
}

/** An employee's part of a record that holds one under each number. */
export function partOf<T>(parts: Record<string, T> | undefined, employee: string): T | undefined {
  if (!parts || Object.hasOwn(parts, employee)) return parts?.[employee];
  return Object.entries(parts).find(([key]) => sameEmployee(key, employee))?.[1];
}
