import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import dayjs, { type Dayjs } from 'dayjs';
import { startWith } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import type { ApiResponse } from '@core/http/api-response';
import { UNANSWERED } from '@core/http/ask-again';
import { injectLostRead, isWorthRetrying } from '@core/lost-read';
import { DomainsParamsService } from '@framework/lookups/domains/domains-params-service';
import { isDate } from '@framework/values/value-kinds';
import { DateFormats, dateMask, ISO_MASK, TIME_MASK } from '@framework/values/date-formats';
import { atNoon, readDate } from '@framework/values/read-date';

const AGE_UNITS = ['year', 'month', 'day'] as const;

/**
 * Many systems store a day in the year 1 for "no date". `readDate` doesn't accept such a day, but
 * it must be sent back, in the same mask as other dates. Returns `undefined` for any other text.
 */
function yearOneInMask(text: string, mask: string): string | undefined {
  const day = /^\S*\b0001\b[^T ]*/.exec(text)?.[0].replace('0001', '2001');
  const date = day && readDate(day);
  return date && date.isValid() ? date.year(1).format(mask) : undefined;
}

/**
 * Whether to read the date mask again later, after a failed read: always if no reply came or it was
 * outdated, else only if no mask is configured and another try may succeed.
 */
function isMaskOpen(reply: ApiResponse, isConfigured: boolean): boolean {
  if (reply.outdated || UNANSWERED.includes(reply.httpStatus ?? NaN)) return true;
  return !isConfigured && (isWorthRetrying(reply) || !!reply.withoutEnvelope);
}

/** Dates, times and ages as texts. Records use the static operations, which need no instance. */
@Injectable({ providedIn: 'root' })
export class KelNgDateService {
  readonly #config = inject(ConfigService);
  readonly #unitNames = ownTexts({
    pt: { year: 'ano', month: 'mês', day: 'dia' },
    en: { year: 'year', month: 'month', day: 'day' },
  });
  readonly #lookUps = inject(DomainsParamsService);
  readonly #retryIf = injectLostRead(() => this.getMask());
  readonly #maskState = signal<'reading' | 'known' | 'lost'>('reading');
  #serverOfMask?: string;

  /** Until this is "known", don't show or send dates: they might be in the wrong mask. */
  readonly maskState = this.#maskState.asReadonly();

  constructor() {
    this.#config
      .getConfigLocaleChange()
      .pipe(startWith(''), takeUntilDestroyed())
      .subscribe(() => dayjs.locale(this.#config.getLanguage()));
    this.#config
      .getConfigServerChange()
      .pipe(takeUntilDestroyed())
      .subscribe((server) => server === this.#serverOfMask || dateMask.set(ISO_MASK));
    inject(DestroyRef).onDestroy(() => dateMask.set(ISO_MASK));
  }

  static getDateStr(value: unknown): string {
    return KelNgDateService.getDateStatic(value);
  }

  /** Formats a date in the installation's mask. Returns "" if there's no value. */
  static getDateStatic(value: unknown): string {
    return KelNgDateService.getDateStaticCustom(value, dateMask());
  }

  /** Formats a date in `mask`. Returns a text that is no date unchanged. */
  static getDateStaticCustom(value: unknown, mask: string): string {
    if (!value) return '';
    const date = readDate(value, mask);
    if (date.isValid()) return date.locale(dayjs.locale()).format(mask);
    return typeof value === 'string' ? (yearOneInMask(value, mask) ?? value) : '';
  }

  static formatDateStatic(value: unknown, mask: string): string {
    return KelNgDateService.getDateStaticCustom(value, mask);
  }

  static getDateMoment(value: unknown): Dayjs | undefined {
    return value ? readDate(value) : undefined;
  }

  /**
   * Formats a time as "HH:mm". A balance of hours may be negative, or above 24 hours. A text that
   * isn't a time stays as it is.
   */
  static getTimeStr(time: unknown): string {
    if (!time) return '';
    if (isDate(time)) return dayjs(time).format(TIME_MASK);
    const text = String(time).trim();
    const parts = /^(-?)(\d+)[:.h](\d\d?)/.exec(text) ?? /^(-?)(\d\d?)(\d\d)?$/.exec(text);
    if (!parts) return text;
    const [, sign, hours, minutes = ''] = parts;
    return `${sign}${hours.padStart(2, '0')}:${minutes.padStart(2, '0')}`;
  }

  /** Reads the installation's date mask. If there is none, the current one stays. */
  async getMask(): Promise<typeof DateFormats> {
    this.#maskState.update((state) => (state === 'lost' ? 'reading' : state));
    const { server, services, dateFormat } = this.#config.getConfig();
    const [parameter] =
      services === 'node'
        ? []
        : await this.#lookUps.getParameters(['FW_DATE_MASK'], { heavy: false });
    const mask = (parameter?.value || dateFormat)?.toUpperCase();
    if (mask && server === this.#config.getConfigValue('server')) {
      this.#serverOfMask = server;
      dateMask.set(mask);
    }
    const isLost = !!parameter?.failed && isMaskOpen(parameter.failed, !!dateFormat);
    this.#retryIf(isLost);
    this.#maskState.set(isLost ? 'lost' : 'known');
    return DateFormats;
  }

  /**
   * The time since a date, such as "1 mês", or "+2 dias" for a future one. `undefined` for today.
   */
  calculateAge(date: unknown): string | undefined {
    const since = KelNgDateService.getDateMoment(date);
    if (!since?.isValid()) return undefined;
    for (const unit of AGE_UNITS) {
      const count = atNoon(dayjs()).diff(atNoon(since), unit);
      if (count) return this.getCountLabel(count, this.#unitNames()[unit]);
    }
    return undefined;
  }

  getDate(value: unknown): string {
    return KelNgDateService.getDateStatic(value);
  }

  formatDate(value: unknown, mask: string): string {
    return KelNgDateService.getDateStaticCustom(value, mask);
  }

  getCountLabel(count: number, word: string): string {
    return `${this.checkSign(count)} ${this.checkWord(count, word)}`;
  }

  checkSign(count: number): string {
    return count < 0 ? `+${-count}` : String(count);
  }

  checkWord(count: number, word: string): string {
    if (Math.abs(count) === 1) return word;
    return word === 'mês' ? 'meses' : `${word}s`;
  }

  // Public API: organisations' own screens use these.

  handleError(error: unknown): Promise<never> {
    console.error('An error occurred', error);
    return Promise.reject((error as Error | undefined)?.message || error);
  }
}
