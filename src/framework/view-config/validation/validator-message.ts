export interface ValidatorMessage {
  /** The key of a validation error, or of a message that a component asks for. */
  type: string;
  /** For the type "pattern": the expression as applied, with "^" and "$". */
  pattern?: string;
  /**
   * May end with one placeholder for a field of the validation error, such as "${requiredLength}".
   */
  errorMessage: string;
}
