import { HttpErrorResponse } from '@angular/common/http';

/** Thrown when a URL doesn't return the document that the client needs to start. */
export class NoDocument extends Error {
  /** Whether the reply wasn't JSON. */
  readonly isUnreadable: boolean;

  constructor(address: string, came: unknown) {
    const status = came instanceof HttpErrorResponse && came.status;
    const isUnreadable = status === 200 || came instanceof SyntaxError;
    super(`${address} gave ${isUnreadable ? 'no JSON' : describe(came)}`);
    this.isUnreadable = isUnreadable;
  }
}

function describe(came: unknown): string {
  if (came instanceof HttpErrorResponse && came.status) return `HTTP ${came.status}`;
  const isFailure = came instanceof HttpErrorResponse || came instanceof Error;
  return isFailure ? 'no answer' : JSON.stringify(came);
}

/** Logs which URL failed and why, for the server's operator. The user sees no such details. */
export function logFailure(failure: unknown): false {
  console.error(failure instanceof NoDocument ? failure.message : failure);
  return false;
}
