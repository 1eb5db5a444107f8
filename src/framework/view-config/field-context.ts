import type { FormGroup } from '@angular/forms';

/**
 * What fields can ask their screen. A method may return `false` for an empty setting, and "" if the
 * view lacks the key. The two families of screen bases have different names for some of these
 * methods, so fields call them through `ScreenFields`, which knows both.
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
  /**
   * Gets the remaining files, or `undefined` after the last one was removed. Some templates pass
   * nothing.
   */
  onFileRemove?(files?: File[]): void;
  form?(): FormGroup;
  content?(): unknown;

  // Only `FieldRulesBase` and its subclasses have these, mostly in place of a method above.
  isViewVisible?(key: string): boolean;
  getRequired?(key: string): boolean | '';
  getMultiple?(key: string): boolean | '';
  getMaxSize?(key: string): number | string | false;
  onFileInput?(files: File[]): void;
  onFileRemoved?(files?: File[]): void;
}
