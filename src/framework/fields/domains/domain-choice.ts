import { computed, Directive, inject, input, output, signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { merge, of, Subject, switchMap } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { isRecord } from '@core/is-record';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { whileBound } from '../control-binding';
import { ControlInput } from '../field-input';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { propose } from '@framework/view-config/proposals';
import { asFlag, asSwitch, isEmpty } from '../field-values';
import type { Marks } from '../marks/field-marks';

export const meaningOf = (value: unknown): string => asText(fieldOf(value, 'meaning'));

/** What the select and the radio group over a domain share: their list and the value they start with. */
@Directive()
export abstract class DomainChoice extends ControlInput {
  readonly showHelpText = input(false, { transform: asFlag });
  readonly helpText = input('', { transform: asText });
  /** Read once, at the start. */
  readonly domainName = input('', { transform: asText });
  /** Serves where `domainName` has no values: servers name some domains differently. */
  readonly fallbackDomain = input('', { transform: asText });
  readonly defaultValue = input('', { transform: asText });
  /**
   * Writes a value into the control at the start: that of its code, the default, or the first. A
   * stored record keeps an empty value.
   */
  readonly forceFirst = input(true, { transform: asSwitch('forceFirst') });
  readonly allOption = input(false, { transform: asSwitch('allOption') });
  /** The code before the pending change. */
  readonly oldValue = input('', { transform: asText });
  readonly oldMeaning = input('', { transform: asText });
  /** The user's choice; never a value set by code. */
  readonly selectChange = output<DomainValue>();

  protected readonly values = signal<readonly DomainValue[]>([]);
  /** The list could not be read, which is not the same as a domain without values. */
  protected readonly unread = signal(false);
  protected readonly marks = computed<Marks>(() => ({
    showOld: this.oldValue() && this.oldValue() !== this.defaultValue(),
    oldText: this.oldMeaning(),
    showHelpText: this.showHelpText(),
    helpText: this.helpText(),
  }));
  protected readonly meaningOf = meaningOf;
  readonly #domains = inject(DomainsParamsService);
  readonly #all = ownTexts({ pt: 'Todos', en: 'All' });
  readonly #again = new Subject<void>();

  constructor() {
    super();
    whileBound(this.controller, (control) =>
      merge(of(undefined), this.#again)
        .pipe(switchMap(() => this.#read()))
        .subscribe((values) => {
          const all = this.allOption() && values[0]?.value !== '';
          this.values.set([...(all ? [new DomainValue({ meaning: this.#all() })] : []), ...values]);
          if (this.forceFirst()) this.#preselect(control);
        }),
    );
  }

  protected readAgain(): void {
    this.unread.set(false);
    this.#again.next();
  }

  /** A stored value shows while the list is on its way, and when it never comes. */
  protected heldText(): string {
    return this.values().length ? '' : meaningOf(this.controller().value);
  }

  protected report(entry: unknown): void {
    this.selectChange.emit(entry as DomainValue);
  }

  async #read(): Promise<readonly DomainValue[]> {
    const domain = await this.#domains.getDomain(this.domainName());
    const fallback = !domain.values.length && this.fallbackDomain();
    const { values, failed } = fallback ? await this.#domains.getDomain(fallback) : domain;
    this.unread.set(!!failed);
    return values;
  }

  #preselect(control: AbstractControl): void {
    if (isRecord(control.value)) return;
    const code = isEmpty(control.value) ? this.defaultValue() : String(control.value);
    if (!code) return propose(control, this.values()[0] ?? null);
    const found = this.values().filter(({ value }) => String(value) === code);
    if (found.length === 1) control.setValue(found[0]);
  }
}
