import type { Flag } from '@framework/files/file-settings';
import type { ProcessId } from '@framework/files/wfm-document';
import type { ItemList, Search } from '../autocomplete/look-up-input';
import type { ItemMatch, ItemText, Label } from '../field-values';
import type { Marks } from '../marks/field-marks';
import type { FieldKind } from './field-kinds';

// The screen may change these settings at any time: the field rereads them whenever it renders.
// At the start, it also fills in what is missing in its input `field`.

type Size = number | string | false;

export interface ConfigInput extends Marks {
  /** Shows a counter. The form's own validator checks the maximum. */
  maxLength?: Size;
  /** Ignored: the form's own validator checks the minimum. */
  minLength?: Size;
  /** For an IBAN or a tax number: spaces in it are ignored. */
  isCode?: boolean;
  /** For the kind "text": another keyboard, or masked letters. */
  inputType?: 'email' | 'tel' | 'password';
  floatLabel?: string;
  minRows?: number;
}

export interface ConfigDate extends Marks {
  minDate?: unknown;
  maxDate?: unknown;
  /** For a period's end date: the key of its start date. */
  notBefore?: string;
  /** The day at which the calendar opens if the field is empty. */
  startAt?: unknown;
  /** "multi-year" makes the field a month picker. */
  startView?: 'month' | 'year' | 'multi-year';
  age?: unknown;
  /** Calculates no age. By default, the field shows one below the date, as for a birthday. */
  ageless?: boolean;
}

export interface ConfigCheck extends Marks {
  indeterminate?: boolean;
  labelPosition?: 'before' | 'after';
}

export interface ConfigSelect<T = unknown> extends Marks {
  listOfValues?: readonly T[];
  showFunction?: ItemText<T>;
  compareFunction?: ItemMatch<T>;
  /** "vertical" puts radio buttons in a column. */
  orientation?: string;
}

export interface ConfigDomain extends Marks {
  domainName?: string;
  defaultValue?: unknown;
  oldValue?: unknown;
  oldMeaning?: unknown;
  forceFirst?: boolean;
  allOption?: boolean;
}

interface ConfigLookUp<T> extends Marks {
  /** Unless this is "local", `getValues` is called for each typed text. */
  filterMode?: string;
  getValues?: Search<T>;
  showFunction?: ItemText<T>;
  /** The text of the chosen item in the box. By default that of `showFunction`. */
  displayFn?: ItemText<T>;
  valueValidator?: string;
  descValidator?: string;
  /**
   * Returns the value that the items depend on, such as another field's. When it changes, the field
   * loads the new items. While it's empty, the only item of a list isn't selected automatically.
   */
  dependsOn?(): unknown;
}

export interface ConfigAuto<T = unknown> extends ConfigLookUp<T> {
  showPictureFunction?: ItemText<T>;
  acceptInput?: boolean;
  useAvatar?: boolean;
  httpServer?: string;
  showClearBtn?: boolean;
}

export interface ConfigChips<T = unknown> extends ConfigLookUp<T> {
  listOfValues?: ItemList<T>;
  selectedList?: T[];
}

export interface ConfigUploader {
  wfProcId?: ProcessId;
  multiple?: Flag;
  maximumFileSize?: Size;
  supportedFiles?: Label;
  canDownload?: Flag;
  canUpload?: Flag;
  canRemove?: Flag;
  canCrop?: Flag;
  canWebcam?: Flag;
  imageType?: Label;
  imageQuality?: Label;
  imageWidthResize?: Label;
  imageHeightResize?: Label;
  onFileAccept?(files: File[]): void;
  /** Called with the remaining files, or with `undefined` once the last one is removed. */
  onFileRemove?(files?: File[]): void;
}

/** The field's configuration inputs, by name, with the type that each one takes. */
export interface KindRecords {
  configInput: ConfigInput;
  configDate: ConfigDate;
  configCheck: ConfigCheck;
  configSelect: ConfigSelect;
  configDomain: ConfigDomain;
  configChips: ConfigChips;
  configAuto: ConfigAuto;
  configUploader: ConfigUploader;
}

/** The settings that all kinds of field have. */
export interface FieldSettings {
  isVisible?: Flag;
  isEditable?: Flag;
  isRequired?: Flag;
  placeholder?: Label;
  viewValue?: unknown;
}

/**
 * A field's kind and configuration in one record. If the record lacks a setting, the field reads it
 * from the screen by `name`, and writes it into the record. `FieldSettings` in the record are
 * ignored: bind the field's inputs instead.
 */
export type FieldConfig = { name: string; type: FieldKind } & FieldSettings &
  KindRecords[keyof KindRecords];

/** A button beside the input. */
export interface AddFunction {
  event(): unknown;
  label?: Label;
  icon?: string;
  disabled?: boolean;
}
