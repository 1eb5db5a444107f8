export type ViewMode = 'view' | 'edit' | 'insert';

/** One field, button or text of a screen, in one mode. Numbers may come as texts, "" for none. */
export interface FieldSpec {
  label?: string;
  visible?: boolean;
  editable?: boolean;
  required?: boolean;
  /** Only the organisation requires it: that counts where the form has such a field. */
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
  /** The functionality code that a user needs to see this entry. A number is no code. */
  atomo?: string | number;
  /** In the general view: every other view gets this entry too, unless its own one says `false`. */
  common?: boolean;
}

export type FieldMap = Record<string, FieldSpec>;

/** One screen's texts and field rules in one language. */
export type ViewConfig = Record<ViewMode, FieldMap>;

export interface ViewConfigRegistration {
  viewName: string;
  /**
   * The Portuguese file, relative to the page. It holds the folder "/pt/". Where only the HR server has
   * the fields, it is a file with `{}`: without one, the view counts as lost.
   */
  path: string;
}
