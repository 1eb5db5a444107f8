export interface ValidatorMessage {
  /** The key of a validation error, or of a message that a component asks for. */
  type: string;
  /** For the type "pattern": the expression as applied, with "^" and "$". */
  pattern?: string;
  /** May end with one placeholder, "${requiredLength}", for a field of the error. */
  errorMessage: string;
}
