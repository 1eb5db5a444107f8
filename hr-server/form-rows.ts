import type { FormRow, Upload } from './route';

export type FormPart = [name: string, value: string | Upload];

/** Splits a form into rows, at each `firstName`. Other names may be missing in a row, or repeat. */
export function rowsOf(parts: FormPart[], firstName: string): FormRow[] {
  const starts = parts.flatMap(([name], index) => (name === firstName ? [index] : []));
  return starts.map((start, row) => {
    const own = parts.slice(start, starts[row + 1]);
    const named = (wanted: string) =>
      own.filter(([name]) => name === wanted).map((part) => part[1]);
    const list = (name: string) => named(name).filter((value) => typeof value === 'string');
    return {
      list,
      param: (name) => list(name)[0] ?? '',
      files: (name) => named(name).filter((value) => typeof value !== 'string'),
    };
  });
}
