import { Pipe, type PipeTransform } from '@angular/core';
import { isRecord } from '@core/is-record';
import { KelNgDateService } from '@framework/dates/date-service';
import { readDate } from '@framework/values/read-date';

// These pipes need no injector: `new CustomCurrencyPipe().transform(…)` works anywhere.

type Scalar = string | number | null | undefined;

@Pipe({ name: 'customDate' })
export class CustomDatePipe implements PipeTransform {
  /**
   * Ignores the point after an abbreviated month, which servers write: "05-mar.-2024". A point that
   * separates the parts of the date stays.
   */
  transform(value: unknown): string {
    const plain = typeof value === 'string' ? value.replace('.', '') : value;
    return KelNgDateService.getDateStr(readDate(plain).isValid() ? plain : value);
  }
}

@Pipe({ name: 'customTime' })
export class CustomTimePipe implements PipeTransform {
  transform(value: unknown): string {
    return KelNgDateService.getTimeStr(value);
  }
}

@Pipe({ name: 'customNumeric' })
export class CustomNumericPipe implements PipeTransform {
  transform(value: Scalar): string {
    return String(value ?? '').replace('.', ',');
  }
}

@Pipe({ name: 'customCurrency' })
export class CustomCurrencyPipe implements PipeTransform {
  // Without `useGrouping`, "pt-PT" separates thousands only in numbers of five digits or more.
  readonly #format = new Intl.NumberFormat('pt-PT', {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
    useGrouping: true,
  });

  /**
   * Formats an amount. In a text, points separate thousands, and a comma the decimals. Returns a
   * text that is no amount unchanged.
   */
  transform(value: Scalar): string {
    if (typeof value === 'number') return this.#format.format(value);
    if (!value?.trim()) return '';
    const amount = Number(value.replace(/[.\s]/g, '').replace(',', '.'));
    return Number.isNaN(amount) ? value : this.#format.format(amount);
  }
}

@Pipe({ name: 'customOrdinal' })
export class CustomOrdinalPipe implements PipeTransform {
  transform(value: string | number): string {
    const number = Number(value);
    const isTeen = Math.floor((number % 100) / 10) === 1;
    return `${value}${(!isTeen && ['th', 'st', 'nd', 'rd'][number % 10]) || 'th'}`;
  }
}

@Pipe({ name: 'customBoolean' })
export class CustomBooleanPipe implements PipeTransform {
  #labels = { unset: '', yes: '', no: '' };

  setLabels(undefinedLabel: string, trueLabel: string, falseLabel: string): void {
    this.#labels = { unset: undefinedLabel, yes: trueLabel, no: falseLabel };
  }

  transform(value: unknown): string {
    if (value === undefined || value === '') return this.#labels.unset;
    return value ? this.#labels.yes : this.#labels.no;
  }
}

// Public API: organisations' own screens use these.

/** Shows the value's own `meaning`. To look up the meaning of a code, use `CachedDomainPipe`. */
@Pipe({ name: 'customDomain' })
export class CustomDomainPipe implements PipeTransform {
  transform(value: unknown): unknown {
    return (isRecord(value) ? value['meaning'] : value) ?? '';
  }
}
