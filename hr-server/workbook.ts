import writeExcelFile from 'write-excel-file/node';
import { Raw, type Call } from './route';

export type Cell = string | number | boolean | null | undefined;

export interface Sheet {
  titles: string[];
  rows: Cell[][];
}

const WORKBOOK = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** A real workbook of one sheet. Numbers stay numbers, and a text stays a text, "=1+1" too. */
export async function workbook({ titles, rows }: Sheet): Promise<Raw> {
  const head = titles.map((value) => ({ value, fontWeight: 'bold' as const }));
  const body = rows.map((row) => row.map((cell) => (cell === '' ? null : (cell ?? null))));
  const columns = titles.map(() => ({ width: 24 }));
  const file = writeExcelFile([head, ...body], { columns, stickyRowsCount: 1 });
  return new Raw(await file.toBuffer(), WORKBOOK);
}

/** `url` tells which data to export. It's only parsed, never fetched. */
export type SheetModel = (call: Call, url: URL) => Sheet;

/** The sheets that `getXlsx` can export, by `modelName`. Each area's files add their own. */
export const sheetModels = new Map<string, SheetModel>();
