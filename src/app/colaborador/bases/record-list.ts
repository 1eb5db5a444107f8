import { readRows, type ServerRequest, type ServerRow } from '@core/http/read-reply';

/** What the list tabs add to a record. */
export interface ListItem<T = object> {
  /** "S": its removal waits for approval. */
  removido?: string;
  /** On a pending item: the current one that it changes, or {} for an addition. */
  old?: T;
}

/** The shape of every list of an employee's records. */
export class RecordList<T extends object = object> {
  /** The items shown. */
  listaVisivel: (T & ListItem<T>)[] = [];

  constructor(public lista: (T & ListItem<T>)[] = []) {
    this.criarFiltro();
  }

  criarFiltro(): void {
    this.listaVisivel = this.lista.filter((item) => item.removido !== 'S');
  }
}

/** The rows under `key`, each as a `Model`. A refusal, which the user has been told, gives none. */
export async function readRecordList<T extends object>(
  request: ServerRequest,
  key: string,
  Model: new (row: ServerRow) => T,
): Promise<RecordList<T>> {
  const rows = await readRows(request, key, { refusal: 'empty' });
  return new RecordList(rows.map((row) => new Model(row)));
}
