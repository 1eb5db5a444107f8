/** The inputs of `KelNgUiField` for configuration records. `KindRecords` has the type of each. */
type RecordName =
  | 'configInput'
  | 'configDate'
  | 'configCheck'
  | 'configSelect'
  | 'configDomain'
  | 'configChips'
  | 'configAuto'
  | 'configUploader';

export interface KindRules {
  /** The input of `KelNgUiField` that configures this kind. */
  record?: RecordName | 'viewValue';
  /**
   * When the kind's input component is rendered:
   * - "edit": while the field is editable.
   * - "hidden": in read mode too, but hidden there. It's needed to turn stored codes into records.
   * - "both": in read mode too, where it shows the value.
   * - "visible": whenever `isVisible` is set, whatever `isEditable` says.
   */
  input: 'edit' | 'hidden' | 'both' | 'visible';
  /** Whether the field can have an action button. In read mode, it shows if `input` is "hidden". */
  button?: true;
  /** What the `view-field` shows in read mode. Without this, the kind has no `view-field`. */
  read?: 'value' | 'lines' | 'matches' | 'item' | 'chips' | 'meanings' | 'label';
}

const KINDS = {
  auto: { record: 'configAuto', input: 'hidden', button: true, read: 'item' },
  chips: { record: 'configChips', input: 'hidden', button: true, read: 'chips' },
  domainAuto: { record: 'configDomain', input: 'hidden', button: true, read: 'meanings' },
  domainChips: { record: 'configDomain', input: 'hidden', button: true, read: 'meanings' },
  domainSelect: { record: 'configDomain', input: 'hidden', button: true, read: 'value' },
  domainRadio: { record: 'configDomain', input: 'hidden', button: true, read: 'value' },
  time: { record: 'configInput', input: 'edit', read: 'value' },
  text: { record: 'configInput', input: 'edit', read: 'value' },
  number: { record: 'configInput', input: 'edit', read: 'value' },
  textarea: { record: 'configInput', input: 'edit', read: 'lines' },
  select: { record: 'configSelect', input: 'edit', button: true, read: 'matches' },
  check: { record: 'configCheck', input: 'edit', button: true, read: 'value' },
  radio: { record: 'configSelect', input: 'edit', button: true, read: 'matches' },
  date: { record: 'configDate', input: 'edit', read: 'value' },
  file: { record: 'configUploader', input: 'both' },
  fileDialog: { record: 'viewValue', input: 'visible' },
  sign: { input: 'visible' },
  color: { record: 'configInput', input: 'both' },
  list: { input: 'visible' },
} satisfies Record<string, KindRules>;

export type FieldKind = keyof typeof KINDS;

export function rulesOf(kind: FieldKind | undefined): KindRules {
  return (kind && KINDS[kind]) ?? { input: 'edit', read: 'label' };
}
