export type ViewMode = 'view' | 'edit' | 'insert';

/**
 * One field, button or text of a screen, in one mode. A numeric setting may be a string, and ""
 * means that it isn't set.
 */
export interface FieldSpec {
  label?: string;
  visible?: boolean;
  editable?: boolean;
  required?: boolean;
  /**
   * Only the organisation requires this field, not the shipped view. `required` then has no effect
   * if the form doesn't render the field.
   */
  addsRequired?: boolean;
  disable?: boolean;
  multiple?: boolean;
  maxLength?: number | string;
  minLength?: number | string;
  pattern?: string;
  email?: boolean;
  autocompletNotListed?: boolean;
  helpText?: string;
  maximumFileSize?: number | string;
  /** MIME types, separated by commas. */
  supportedFiles?: string;
  /** 1 no input, 2 text, 3 number, 4 look-up, 5 date, 6 domain, 8 file. */
  type?: number | string;
  /** The code of the right that the user needs to see this entry. A number is ignored. */
  atomo?: string | number;
  /**
   * In the general view: the view of every other screen gets this entry too, unless it has its own
   * with `common: false`.
   */
  common?: boolean;
}

export type FieldMap = Record<string, FieldSpec>;

/** One screen's texts and field rules in one language. */
export type ViewConfig = Record<ViewMode, FieldMap>;

export interface ViewConfigRegistration {
  viewName: string;
  /**
   * The path of the Portuguese file, relative to the page. It must contain the folder "/pt/". The
   * file must exist, even if all fields come from the HR server: it's then just `{}`.
   */
  path: string;
}
