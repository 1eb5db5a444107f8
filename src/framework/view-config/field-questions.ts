import type { AbstractControl } from '@angular/forms';
import { valueAt } from '@framework/pipes/value-at';
import { fieldOf } from '@framework/values/field-of';
import type { FieldContext } from './field-context';
import type { FieldRow } from './field-row';
import { wholeNumber } from './field-rule';

/**
 * The one vocabulary in which fields ask their screen, whichever base it has, at the top of its form
 * or in a row. A question that the screen knows by neither name gives nothing.
 */
export class FieldQuestions {
  constructor(
    private readonly screen: FieldContext,
    private readonly row?: FieldRow | null,
  ) {}

  control(key: string): AbstractControl | undefined {
    // Read in a row too: the form's signal is what tells of every change.
    const form = this.screen.form?.();
    return (this.row?.fieldRow() ?? form)?.get([key]) ?? undefined;
  }

  /**
   * The earliest day for a date that ends a period: the one that starts it, whose key this takes.
   */
  startDate(key: string | undefined): unknown {
    return key ? this.control(key)?.value : undefined;
  }

  /** As an input or as a text. An `EditFormBase` itself calls only the latter visible. */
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
   * What the field holds by now, ready to be shown. It may have followed another field since the
   * record was read.
   */
  held(key: string): unknown {
    const control = this.control(key);
    return control ? valueAt(key, { [key]: control.value }) : this.value(key);
  }

  /** What the record holds under a key, as it is. */
  stored(key: string): unknown {
    return fieldOf(this.row ? this.row.record() : this.screen.content?.(), key);
  }

  /** Never in a row, which has no old record of its own. */
  showOld(path: string): boolean | undefined {
    return this.row ? false : this.screen.showOld?.(path);
  }

  readonly fileAccepted = (files: File[]): void =>
    (this.screen.onFileAccept ?? this.screen.onFileInput)?.call(this.screen, files);

  readonly fileRemoved = (files?: File[]): void =>
    (this.screen.onFileRemove ?? this.screen.onFileRemoved)?.call(this.screen, files);
}
