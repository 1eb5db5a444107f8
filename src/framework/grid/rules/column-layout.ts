import type { DatatableSort, GridColumn, GridTable } from './grid-config';

/** Puts the columns named in `props` first, in that order. The others follow in their own order. */
export function inStoredOrder<T extends { prop: string }>(columns: readonly T[], props: string[]) {
  const place = ({ prop }: T) => (props.includes(prop) ? props.indexOf(prop) : props.length);
  return [...columns].sort((a, b) => place(a) - place(b));
}

/**
 * The sorts after a click on the header of `prop`: ascending, then descending. A third click sorts
 * ascending again, or removes the sort if `sortType` is "multi".
 */
export function nextSorts(
  sorts: readonly DatatableSort[],
  prop: string,
  sortType: GridTable['sortType'],
): DatatableSort[] {
  const now = sorts.find((sort) => sort.prop === prop)?.dir;
  if (sortType !== 'multi') return [{ prop, dir: now === 'asc' ? 'desc' : 'asc' }];
  return withOrder(sorts, prop, !now ? 'asc' : now === 'asc' ? 'desc' : '');
}

/** Sets or removes the sort of `prop`. An existing sort keeps its rank; a new one comes last. */
export function withOrder(
  sorts: readonly DatatableSort[],
  prop: string,
  dir: DatatableSort['dir'] | '',
): DatatableSort[] {
  const own = dir ? [{ prop, dir }] : [];
  if (!sorts.some((sort) => sort.prop === prop)) return [...sorts, ...own];
  return sorts.flatMap((sort) => (sort.prop === prop ? own : sort));
}

export function allowedWidth({ minWidth, maxWidth = Infinity }: GridColumn, width: number): number {
  return Math.round(Math.max(Math.min(width, maxWidth), minWidth));
}

/** A column's track in the CSS grid, and its least width. `chosen` is the width set by the user. */
export function columnTrack(column: GridColumn, mode: GridTable['columnMode'], chosen?: number) {
  if (chosen || mode === 'standard' || !column.canAutoResize) {
    const width = allowedWidth(column, chosen ?? column.width);
    return { least: width, track: `${width}px` };
  }
  const share = `${mode === 'flex' ? column.flexGrow : column.width}fr`;
  const most = column.maxWidth ? `${column.maxWidth}px` : share;
  return { least: column.minWidth, track: `minmax(${column.minWidth}px, ${most})` };
}
