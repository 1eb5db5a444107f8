import { Directive } from '@angular/core';
import type { FieldContext } from '@framework/view-config/field-context';
import { fieldRule } from '@framework/view-config/field-rule';
import type { FieldSpec, ViewMode } from '@framework/view-config/view-config';
import { ScreenBase } from './screen-base';

/**
 * Reads field settings for pages, edit forms, cards and tabs. Each `get…` or `is…` method gives the
 * view's setting: `false` if it is empty, "" if the view lacks the key.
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

  /** Which of the view's maps the settings come from: `view`, `edit` or `insert`. */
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

  // Public API: organisations' own screens use these.

  getMinLength(key: string): number | string | false {
    return this.setting(key, 'minLength');
  }
}
