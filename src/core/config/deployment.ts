import { InjectionToken } from '@angular/core';

/** Example addresses. Replace them by your own before you publish the client. */
export const DEPLOYMENT = new InjectionToken('deployment', {
  factory: () => ({
    supportEmail: 'suporte@tarvelo.example',
    productSite: 'https://www.tarvelo.example/',
    productTag: 'tarvelo',
  }),
});
