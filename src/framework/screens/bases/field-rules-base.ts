import { Directive } from '@angular/core';
import type { FieldContext } from '@framework/view-config/field-context';
import { fieldRule } from '@framework/view-config/field-rule';
import type { FieldSpec, ViewMode } from '@framework/view-config/view-config';
import { ScreenBase } from './screen-base';

/**
 * The field questions of pages, edit forms, cards and tabs. Each gives the setting as it stands in
 * the view, false when it is empty, and "" for a key that the view lacks.
 */
@Directive()
export abstract class FieldRulesBase extends ScreenBase implements FieldContext {
  getLabel(key: string): string | false {
    return this.setting(key, 'label');
  }

  isVisible(key: string): boolean | '' {
    return this.setting(key, 'visible');
  }

  getRequired(key: string): boolean | '' {
    return this.setting(key, 'required');
  }

  isDisabled(key: string): boolean | '' {
    return this.setting(key, 'disable');
  }

  getMaxLength(key: string): number | string | false {
    return this.setting(key, 'maxLength');
  }

  getHelpText(key: string): string | false {
    return this.setting(key, 'helpText');
  }

  showHelpText(key: string): boolean {
    return !!this.getHelpText(key);
  }

  getMultiple(key: string): boolean | '' {
    return this.setting(key, 'multiple');
  }

  getMaxSize(key: string): number | string | false {
    return this.setting(key, 'maximumFileSize');
  }

  getSupportedFiles(key: string): string | false {
    return this.setting(key, 'supportedFiles');
  }

  /** The map of the view that the questions are put to. */
  protected ruleMode(): ViewMode {
    return 'view';
  }

  protected rule(key: string): FieldSpec | undefined {
    return fieldRule(this.viewConfig(), this.ruleMode(), key, 'error');
  }

  protected setting<K extends keyof FieldSpec>(key: string, name: K) {
    const rule = this.rule(key);
    return rule ? rule[name] || false : '';
  }

  // For hosts: nothing here calls these.

  getMinLength(key: string): number | string | false {
    return this.setting(key, 'minLength');
  }
}
