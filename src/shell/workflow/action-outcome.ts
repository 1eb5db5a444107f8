import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';

/**
 * Reads from a reply's record how an action on a request ended. The reply is that of
 * `set_wfm_actions`, or of another procedure that the server offered for the action. Any `result`
 * other than 1 means that the action was refused, whatever the texts say.
 */
export function outcomeOf(record: unknown) {
  const text = asText(fieldOf(record, 'text'));
  const data = fieldOf(record, 'data');
  const result = asText(fieldOf(data, 'result'));
  const isRefused =
    (result !== '' && result !== '1') || parseInt(asText(fieldOf(record, 'status'))) <= 0;
  return {
    text: text || asText(fieldOf(data, 'text')),
    isTaken: !isRefused && result === '1',
    /** Also true without a `result`: some procedures confirm an action by a text alone. */
    isDone: !isRefused && !!(text || result),
  };
}
