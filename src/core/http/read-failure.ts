import type { ApiResponse } from './api-response';

/**
 * A read that gave nothing to show. It is the one failure that a screen turns into its error text:
 * any other is a mistake in the code, and goes to the error handler.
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
