import type { ApiResponse } from './api-response';

/**
 * Thrown when a read fails. The screen then shows an error text. Any other error is a bug in the
 * code, and also goes to the error handler.
 */
export class ReadFailure extends Error {
  override readonly name = 'ReadFailure';

  constructor(
    message: string,
    /** The reply that was refused, failed or could not be read. */
    readonly reply?: ApiResponse,
  ) {
    super(message);
  }
}
