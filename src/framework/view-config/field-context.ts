import type { FormGroup } from '@angular/forms';

/**
 * What a screen can be asked about its fields. An empty text is false. The two families of bases
 * name some questions differently: fields ask through `FieldQuestions`, which knows both.
 */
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
  /** With the files that are left, or nothing after the last one. */
  onFileRemove?(files?: File[]): void;
  form?(): FormGroup;
  content?(): unknown;

  // As `EditFormBase` and the other `FieldRulesBase`s name them.
  isViewVisible?(key: string): boolean;
  getRequired?(key: string): boolean | '';
  getMultiple?(key: string): boolean | '';
  getMaxSize?(key: string): number | string | false;
  onFileInput?(files: File[]): void;
  onFileRemoved?(files?: File[]): void;
}
