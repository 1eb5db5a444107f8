import type { AbstractControl } from '@angular/forms';
import { valueAt } from '@framework/pipes/value-at';
import { fieldOf } from '@framework/values/field-of';
import type { FieldContext } from './field-context';
import type { FieldRow } from './field-row';
import { wholeNumber } from './field-rule';

/**
 * Reads a field's rules and values from its screen, whatever the screen's base class, or from its
 * row. Gives `undefined` if the screen lacks the method for it.
 */
export class ScreenFields {
  constructor(
    private readonly screen: FieldContext,
    private readonly row?: FieldRow | null,
  ) {}

  control(key: string): AbstractControl | undefined {
    // Read the form even for a row: only the form's signal reports changes.
    const form = this.screen.form?.();
    return (this.row?.fieldRow() ?? form)?.get([key]) ?? undefined;
  }

  /** The value of the start date `key`: the end date can't be earlier. */
  startDate(key: string | undefined): unknown {
    return key ? this.control(key)?.value : undefined;
  }

  /**
   * Whether the field shows, as an input or as text. The screen's own `isVisible` isn't enough: in
   * an `EditFormBase`, it's false for a field that shows as an input.
   */
  isVisible(key: string): boolean | '' | undefined {
    const { screen } = this;
    const visible = screen.isVisible?.(key);
    if (visible || !screen.isViewVisible) return visible;
    return !!screen.isEditable?.(key) && screen.isViewVisible(key);
  }

  isEditable(key: string): boolean | '' | undefined {
    return this.screen.isEditable?.(key);
  }

  isRequired(key: string): boolean | '' | undefined {
    return this.screen.isRequired?.(key) ?? this.screen.getRequired?.(key);
  }

  isMultiple(key: string): boolean | '' | undefined {
    return this.screen.isMultiple?.(key) ?? this.screen.getMultiple?.(key);
  }

  maxFileSize(key: string): number | undefined {
    const size = this.screen.getMaxFileSize?.(key) ?? this.screen.getMaxSize?.(key);
    return size === undefined ? undefined : wholeNumber(size || 0);
  }

  /** What the record holds at a dotted path, ready to be shown. */
  value(path: string): unknown {
    return this.row ? valueAt(path, this.row.record()) : this.screen.getValue?.(path);
  }

  /**
   * The field's current value, ready to be shown. It may differ from the record's, since a change
   * in one field can change others.
   */
  held(key: string): unknown {
    const control = this.control(key);
    return control ? valueAt(key, { [key]: control.value }) : this.value(key);
  }

  /** What the record holds under a key, as it is. */
  stored(key: string): unknown {
    return fieldOf(this.row ? this.row.record() : this.screen.content?.(), key);
  }

  /** Whether to show the old value. Never in a row, which has no old record. */
  showOld(path: string): boolean | undefined {
    return this.row ? false : this.screen.showOld?.(path);
  }

  readonly fileAccepted = (files: File[]): void =>
    (this.screen.onFileAccept ?? this.screen.onFileInput)?.call(this.screen, files);

  readonly fileRemoved = (files?: File[]): void =>
    (this.screen.onFileRemove ?? this.screen.onFileRemoved)?.call(this.screen, files);
}
