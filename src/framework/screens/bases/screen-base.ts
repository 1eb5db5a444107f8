import { Directive, inject, signal } from '@angular/core';
import { KelNgDateService } from '@framework/dates/date-service';
import type { FormSpec } from '@framework/view-config/form-spec';
import { KelFwFormSpecBuilder } from '@framework/view-config/form-spec-builder';
import { ViewHolder } from './view-holder';

/** What most screen bases share: the view, and methods for labels and dates. */
@Directive()
export abstract class ScreenBase extends ViewHolder {
  readonly #dates = inject(KelNgDateService);
  readonly #builder = inject(KelFwFormSpecBuilder);

  readonly formSpec = signal<FormSpec | undefined>(undefined);

  abstract getLabel(key: string): string | false;

  labelText(key: string): string {
    return this.getLabel(key) || '';
  }

  getDate(value: unknown): string {
    return this.#dates.getDate(value);
  }

  calculateAge(date: unknown): string | undefined {
    return this.#dates.calculateAge(date);
  }

  /** A date of birth with the age in parentheses. A line break never splits the age. */
  getDateWithAge(date: unknown): string {
    if (!date) return '';
    const age = this.calculateAge(date);
    return this.getDate(date) + (age ? ` (${age.replaceAll(' ', '\u00a0')})` : '');
  }

  protected buildSpec(view = this.viewConfig()): void {
    this.formSpec.set(view && this.#builder.build(view));
  }
}
