import { booleanAttribute, Directive, inject, input } from '@angular/core';
import { MAT_DATE_FORMATS, type MatDateFormats } from '@angular/material/core';
import { DateFormats } from '@framework/values/date-formats';

export const MONTH_MASK = 'YYYY-MM';

const MONTH_FORMATS: MatDateFormats = {
  parse: { dateInput: MONTH_MASK },
  display: {
    dateInput: MONTH_MASK,
    monthYearLabel: 'MMM YYYY',
    dateA11yLabel: 'LL',
    monthYearA11yLabel: 'MMMM YYYY',
  },
};

/** Makes the date inputs inside its element show and read months, unless it is bound to false. */
@Directive({
  selector: '[yearMonthDateFormat]',
  providers: [{ provide: MAT_DATE_FORMATS, useFactory: () => inject(YearMonthDateFormat) }],
})
export class YearMonthDateFormat implements MatDateFormats {
  readonly yearMonthDateFormat = input(true, { transform: booleanAttribute });

  get parse() {
    return this.#formats().parse;
  }

  get display() {
    return this.#formats().display;
  }

  #formats(): MatDateFormats {
    return this.yearMonthDateFormat() ? MONTH_FORMATS : DateFormats;
  }
}
