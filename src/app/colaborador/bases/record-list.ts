import { readRows, type ServerRequest, type ServerRow } from '@core/http/read-reply';

/** The fields of a record that the list tabs use. */
export interface ListItem<T = object> {
  /** "S": it was removed, or its removal waits for approval. */
  removido?: string;
  /**
   * The tab adds this to a pending item: the current item that it changes, or {} if the record is
   * new.
   */
  old?: T;
}

/** A list of an employee's records, as the services of this area return it. */
export class RecordList<T extends object = object> {
  /** The items that the tabs show: all without `removido` "S". */
  listaVisivel: (T & ListItem<T>)[] = [];

  constructor(public lista: (T & ListItem<T>)[] = []) {
    this.criarFiltro();
  }

  criarFiltro(): void {
    this.listaVisivel = this.lista.filter((item) => item.removido !== 'S');
  }
}

export async function readRecordList<T extends object>(
  request: ServerRequest,
  key: string,
  Model: new (row: ServerRow) => T,
): Promise<RecordList<T>> {
  const rows = await readRows(request, key, { refusal: 'empty' });
  return new RecordList(rows.map((row) => new Model(row)));
}
