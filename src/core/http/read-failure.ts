import type { ApiResponse } from './api-response';

/**
 * Thrown when a read gives nothing to show. Screens show a message for this error alone: any other
 * is a bug in the code, and goes to the error handler.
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
