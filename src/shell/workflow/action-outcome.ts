import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';

/**
 * How an action on a request ended, by its reply's record: `set_wfm_actions`, or whatever procedure
 * the server offered. Any result but 1 is a refusal, whatever text stands beside it.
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
    /** A procedure without results may say yes by a text alone. */
    isDone: !isRefused && !!(text || result),
  };
}
