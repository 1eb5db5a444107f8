import { signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { readAmount } from '@framework/values/money';
import { chosen } from '../form-controls';

/** A line's exchange rate: read for each currency that the user chooses, or typed by them. */
export class RateChoice {
  readonly state = signal<'known' | 'reading' | 'unread'>('known');

  readonly #reads = new Latest();
  /** The currency that the rate in the form belongs to. */
  #currency = '';
  #reading?: Promise<void>;

  constructor(
    private readonly read: (currency: string) => Promise<string>,
    private readonly currency: () => AbstractControl,
    private readonly rate: () => AbstractControl,
  ) {}

  /** A currency that the form sets itself is no choice, and its rate stays. */
  startWith(currency: string): void {
    this.#reads.drop();
    this.#currency = currency;
    this.state.set('known');
  }

  follow(): void {
    const currency = chosen(this.currency(), 'id');
    if (currency && currency !== this.#currency) this.ask();
  }

  ask(): void {
    this.#currency = chosen(this.currency(), 'id');
    this.#reading = this.#readFor(this.#currency);
  }

  /** Once no rate is on its way any more. */
  async answered(): Promise<void> {
    const reading = this.#reading;
    await reading;
    if (reading !== this.#reading) await this.answered();
  }

  async #readFor(currency: string): Promise<void> {
    const isLatest = this.#reads.begin();
    this.rate().setValue('');
    this.state.set('reading');
    const read = await this.read(currency).catch(nothingIfUnread);
    if (!isLatest()) return;
    const isRate = !!readAmount(read);
    // A rate that the user has typed meanwhile stays.
    if (isRate && !this.rate().value) this.rate().setValue(read);
    // Choosing the currency again is then a way to ask again.
    if (!isRate) this.#currency = '';
    this.state.set(isRate ? 'known' : 'unread');
  }
}
