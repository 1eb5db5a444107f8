/** The records in which a screen describes an input: one for each key of `KindRecords`. */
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
  /** The input that the kind cannot do without. */
  record?: RecordName | 'viewValue';
  /**
   * When its input exists. "edit": while editable. "hidden": in read mode too, unseen, since it
   * turns stored codes into records. "both": shown in both modes. "visible": whenever `isVisible`.
   */
  input: 'edit' | 'hidden' | 'both' | 'visible';
  /** Whether an action button may stand beside the input, for as long as that exists. */
  button?: true;
  /** What the read block shows; without this the kind has none. */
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
