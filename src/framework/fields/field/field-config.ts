import type { Flag } from '@framework/files/file-settings';
import type { ProcessId } from '@framework/files/wfm-document';
import type { ItemList, Search } from '../autocomplete/look-up-input';
import type { ItemMatch, ItemText, Label } from '../field-values';
import type { Marks } from '../marks/field-marks';
import type { FieldKind } from './field-kinds';

// A field shares these records with its screen: it reads them at every refresh and writes into some.

type Size = number | string | false;

export interface ConfigInput extends Marks {
  /** Shows a counter. */
  maxLength?: Size;
  /** Ignored: the form's own validator holds the rule. */
  minLength?: Size;
  /** An IBAN, a tax number: blanks don't count. */
  isCode?: boolean;
  /** For the kind "text": another keyboard, or masked letters. */
  inputType?: 'email' | 'tel' | 'password';
  floatLabel?: string;
  minRows?: number;
}

export interface ConfigDate extends Marks {
  minDate?: unknown;
  maxDate?: unknown;
  /** The key of the date that starts the period which this one ends. */
  notBefore?: string;
  /** Where the calendar of an empty field opens. */
  startAt?: unknown;
  /** "multi-year" makes the field a month picker. */
  startView?: 'month' | 'year' | 'multi-year';
  age?: unknown;
  /** For a day that is no birthday or the like: the screen is not asked for its age. */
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
  /** Anything but "local", none too, asks `getValues` for each typed text. */
  filterMode?: string;
  getValues?: Search<T>;
  showFunction?: ItemText<T>;
  /** In the box. By default as `showFunction`. */
  displayFn?: ItemText<T>;
  valueValidator?: string;
  descValidator?: string;
  /** What the items depend on. While it gives nothing, the only item is not taken by itself. */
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
  /** Gets nothing after the last file. */
  onFileRemove?(files?: File[]): void;
}

/** The record of each kind, by the name of its input. */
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

/** What a screen says of a field whatever its kind. */
export interface FieldSettings {
  isVisible?: Flag;
  isEditable?: Flag;
  isRequired?: Flag;
  placeholder?: Label;
  viewValue?: unknown;
}

/** One record for kind and settings. What it leaves out is asked of the screen, by `name`, and written into it. */
export type FieldConfig = { name: string; type: FieldKind } & FieldSettings &
  KindRecords[keyof KindRecords];

/** A button beside the input. */
export interface AddFunction {
  event(): unknown;
  label?: Label;
  icon?: string;
  disabled?: boolean;
}
