import { InjectionToken } from '@angular/core';

/** The addresses that whoever ships the client fills in. */
export const DEPLOYMENT = new InjectionToken('deployment', {
  factory: () => ({
    supportEmail: 'suporte@tarvelo.example',
    productSite: 'https://www.tarvelo.example/',
    productTag: 'tarvelo',
  }),
});
