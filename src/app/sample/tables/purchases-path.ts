import { inject } from '@angular/core';
import { ConfigService } from '@core/config/config-service';

/** The path of the sample rows on this kind of server. Call it in an injection context. */
export function injectPurchasesPath(): string {
  return inject(ConfigService).getConfigValue('services') === 'node'
    ? 'amostras/{client}/{source}/{lang}/compras'
    : 'amostras_json.get_compras';
}
