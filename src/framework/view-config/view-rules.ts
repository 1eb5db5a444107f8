import { fieldRule, wholeNumber } from './field-rule';
import type { FieldSpec, ViewConfig, ViewMode } from './view-config';

/** Gives a view's field rules for the current mode. `FormSpec` adds the form. */
export class ViewRules {
  mode: ViewMode = 'view';

  constructor(
    readonly controls: Partial<ViewConfig> = { view: { title: { label: '', visible: false } } },
  ) {}

  isEditable(key: string): boolean {
    return this.#rule(key)?.editable || false;
  }

  isVisible(key: string): boolean {
    return this.#rule(key)?.visible || false;
  }

  isRequired(key: string): boolean {
    return this.#rule(key)?.required || false;
  }

  isMultiple(key: string): boolean {
    return this.#rule(key)?.multiple || false;
  }

  /** False for an empty label, "" for a missing key. So templates show `getLabel(key) || ''`. */
  getLabel(key: string): string | false {
    return this.#text(key, 'label');
  }

  getHelpText(key: string): string | false {
    return this.#text(key, 'helpText');
  }

  getSupportedFiles(key: string): string | false {
    return this.#text(key, 'supportedFiles');
  }

  getMaxLength(key: string): number {
    return wholeNumber(this.#rule(key)?.maxLength);
  }

  getMinLength(key: string): number {
    return wholeNumber(this.#rule(key)?.minLength);
  }

  getMaxFileSize(key: string): number {
    return wholeNumber(this.#rule(key)?.maximumFileSize);
  }

  getType(key: string): number {
    const rule = this.#rule(key);
    return rule ? wholeNumber(rule.type) : 1;
  }

  #rule(key: string): FieldSpec | undefined {
    return fieldRule(this.controls, this.mode, key);
  }

  #text(key: string, setting: 'label' | 'helpText' | 'supportedFiles'): string | false {
    const rule = this.#rule(key);
    return rule ? rule[setting] || false : '';
  }

  // Public API: organisations' own screens use these.

  isDisable(key: string): boolean {
    const rule = this.#rule(key);
    return !rule || rule.disable || false;
  }
}
