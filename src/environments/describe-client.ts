import type { Environment } from '../shell/environment';

/** What every build shares. */
export function describeClient(
  source: Environment['source'],
  services: Environment['services'],
): Environment {
  return { production: true, appName: 'Tarvelo', source, services };
}
