import {
  failRead,
  firstIn,
  replyTo,
  rowsIn,
  type ServerRequest,
  type ServerRow,
} from '@core/http/read-reply';
import { RecordList } from '../bases/record-list';

/** For procedures that always send `key`: a reply without it is a failure. So is a refusal. */
export async function readPayrollList<T extends object>(
  request: ServerRequest,
  key: string,
  model: new (row: ServerRow) => T,
): Promise<RecordList<T>> {
  const reply = await replyTo(request);
  if (!(key in firstIn(reply))) failRead(reply, key);
  return new RecordList(rowsIn(reply, key).map((row) => new model(row)));
}
