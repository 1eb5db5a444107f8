import { signal } from '@angular/core';

export const ISO_MASK = 'YYYY-MM-DD';
export const TIME_MASK = 'HH:mm';

/** The installation's mask: dates are shown and typed in it. Some requests use it too. */
export const dateMask = signal(ISO_MASK);

/** The masks as the date pickers take them. Getters, so that a new mask applies at once. */
export const DateFormats = {
  parse: {
    get dateInput() {
      return dateMask();
    },
  },
  display: {
    get dateInput() {
      return dateMask();
    },
    monthYearLabel: 'MMM YYYY',
    dateA11yLabel: 'LL',
    monthYearA11yLabel: 'MMMM YYYY',
  },
};
