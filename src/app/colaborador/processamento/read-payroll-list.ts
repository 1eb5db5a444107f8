import {
  failRead,
  firstIn,
  replyTo,
  rowsIn,
  type ServerRequest,
  type ServerRow,
} from '@core/http/read-reply';
import { RecordList } from '../bases/record-list';

/** These procedures always name their list, so a reply without `key` has failed, as has a refusal. */
export async function readPayrollList<T extends object>(
  request: ServerRequest,
  key: string,
  model: new (row: ServerRow) => T,
): Promise<RecordList<T>> {
  const reply = await replyTo(request);
  if (!(key in firstIn(reply))) failRead(reply, key);
  return new RecordList(rowsIn(reply, key).map((row) => new model(row)));
}
