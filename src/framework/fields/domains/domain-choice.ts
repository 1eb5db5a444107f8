import { computed, Directive, inject, input, output, signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { ownTexts } from '@core/config/own-texts';
import { ReadFailure } from '@core/http/read-failure';
import { nothingIfUnread } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { Latest } from '@core/latest';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { FormReads } from '@framework/screens/bases/form-reads';
import { whileBound } from '../control-binding';
import { ControlInput } from '../field-input';
import { meaningOf } from '../read-mode-text';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { mayPropose, propose } from '@framework/view-config/proposals';
import { asFlag, asSwitch, isEmpty } from '../field-values';
import type { Marks } from '../marks/field-marks';

/**
 * The base of the select and the radio group for a domain. It reads the domain's values and sets
 * the initial choice.
 */
@Directive()
export abstract class DomainChoice extends ControlInput {
  readonly showHelpText = input(false, { transform: asFlag });
  readonly helpText = input('', { transform: asText });
  /** Set this at the start: a later change doesn't load the other domain. */
  readonly domainName = input('', { transform: asText });
  /** Used if `domainName` has no values, because servers name some domains differently. */
  readonly fallbackDomain = input('', { transform: asText });
  /**
   * The code that `forceFirst` gives to an empty control. Screens mostly pass the record's current
   * code, so an `oldValue` that equals it isn't shown: nothing has changed.
   */
  readonly defaultValue = input('', { transform: asText });
  /**
   * At the start, replaces a code in the control by its domain value. An empty control gets the
   * default value or, unless its record is already stored, the first one.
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
  protected readonly readFailed = signal(false);
  protected readonly marks = computed<Marks>(() => ({
    showOld: this.oldValue() && this.oldValue() !== this.defaultValue(),
    oldText: this.oldMeaning(),
    showHelpText: this.showHelpText(),
    helpText: this.helpText(),
  }));
  protected readonly meaningOf = meaningOf;
  protected abstract readonly sameCode: (entry: DomainValue, value: unknown) => boolean;
  readonly #domains = inject(DomainsParamsService);
  readonly #all = ownTexts({ pt: 'Todos', en: 'All' });
  readonly #reads = new Latest();

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      this.#start(control);
      return { unsubscribe: () => (this.#reads.drop(), FormReads.of(control).drop(this)) };
    });
  }

  protected readAgain(): void {
    this.#start(this.controller());
  }

  /** The stored value's text, if the list is still loading, couldn't be read or lacks the value. */
  protected heldText(): string {
    const value: unknown = this.controller().value;
    const isOffered = this.values().some((entry) => this.sameCode(entry, value));
    const code = this.values().length ? asText(fieldOf(value, 'value')) : '';
    return isOffered ? '' : meaningOf(value) || code;
  }

  protected report(entry: unknown): void {
    this.selectChange.emit(entry as DomainValue);
  }

  /**
   * Reads the list. If the control may take the list's first value, the form can't be saved until
   * the list has loaded.
   */
  #start(control: AbstractControl): void {
    const read = () => this.#load(control);
    const lookUp = { owner: this, target: control, name: this.label() };
    const takesFirst = this.forceFirst() && isEmpty(control.value) && mayPropose(control);
    if (takesFirst) FormReads.of(control).ask(lookUp, read);
    else void read().catch(nothingIfUnread);
  }

  async #load(control: AbstractControl): Promise<void> {
    const isLatest = this.#reads.begin();
    this.readFailed.set(false);
    const { values, failed, refused } = await this.#domains.getDomainOr(
      this.domainName(),
      this.fallbackDomain(),
    );
    if (!isLatest()) return;
    this.readFailed.set(!!failed);
    const all = this.allOption() && values[0]?.value !== '';
    this.values.set([...(all ? [new DomainValue({ meaning: this.#all() })] : []), ...values]);
    if (this.forceFirst()) this.#preselect(control);
    // The form doesn't wait for a list that the server has refused.
    if (failed && !refused) throw new ReadFailure('The domain could not be read');
  }

  #preselect(control: AbstractControl): void {
    if (isRecord(control.value)) return;
    const code = isEmpty(control.value) ? this.defaultValue() : String(control.value);
    if (!code) return propose(control, this.values()[0] ?? null);
    const found = this.values().filter(({ value }) => String(value) === code);
    if (found.length === 1) control.setValue(found[0]);
  }
}
