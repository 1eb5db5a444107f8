/** A list or a search that a screen keeps by itself. It tells of each change by signals. */
export interface ItemSource {
  /** What it has for the value of the field's control. It is offered as it comes. */
  offered(value: unknown): readonly unknown[];
  /** The answer to the typed text is on its way. */
  searching(): boolean;
  /** The last question got no answer. */
  failed(): boolean;
}
