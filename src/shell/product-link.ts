import { inject } from '@angular/core';
import { DEPLOYMENT } from '@core/config/deployment';

/** Gives the product's web address, which tells the site what organisation sent the visitor. */
export function injectProductLink(): (organisation?: string) => string {
  const { productSite, productTag } = inject(DEPLOYMENT);
  return (organisation = '') => {
    const query = { utm_source: productTag, utm_medium: organisation, utm_campaign: productTag };
    return `${productSite}?${new URLSearchParams(query)}`;
  };
}
