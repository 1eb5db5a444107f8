/** What a field asks of its screen where its own inputs leave a setting open. An empty text is false. */
export interface FieldContext {
  isVisible?(key: string): boolean | '';
  isEditable?(key: string): boolean | '';
  isRequired?(key: string): boolean;
  isMultiple?(key: string): boolean;
  getLabel?(key: string): string | false;
  getHelpText?(key: string): string | false;
  getValue?(path: string): unknown;
  getOld?(path: string): unknown;
  showOld?(path: string): boolean;
  getMaxLength?(key: string): number | string | false;
  getMaxFileSize?(key: string): number;
  getSupportedFiles?(key: string): string | false;
  calculateAge?(date: unknown): unknown;
  onFileAccept?(files: File[]): void;
  onFileRemove?(files: File[]): void;
}
