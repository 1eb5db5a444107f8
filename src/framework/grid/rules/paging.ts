export interface GridPage {
  /** Counts from 0. Requests count from 1. */
  number: number;
  size: number;
  /** -1 before the first load. */
  total: number;
}

const SIZES = [10, 50, 250, 1250, 2500];
const PAGER_LENGTH = 5;

/** The page sizes to choose from, up to the first that is enough for all rows. */
export function pageSizes(total: number): number[] {
  return SIZES.filter((_, index) => !index || total > SIZES[index - 1]);
}

/** `page` counts from 1. */
export function getPaging(label: string, page: number, size: number, total: number): string {
  return label
    .replace('##CURRENT##', String(size * page - size + 1))
    .replace('##SIZE##', String(Math.min(size * page, total)))
    .replace('##TOTAL##', String(total));
}

export function lastPage({ size, total }: GridPage): number {
  return Math.max(Math.ceil(total / size) - 1, 0);
}

/** The pages that the pager shows: the current one and those around it. */
export function pagesAround(page: GridPage): number[] {
  const length = Math.min(PAGER_LENGTH, lastPage(page) + 1);
  const first = Math.max(Math.min(page.number - 2, lastPage(page) + 1 - length), 0);
  return Array.from({ length }, (_, index) => first + index);
}

/** The server's row count, or `seen` if that count is missing, invalid or lower. */
export function usableTotal(told: unknown, seen: number): number {
  const total = Number(told);
  return Number.isInteger(total) && total > seen ? total : seen;
}
