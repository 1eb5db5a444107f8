import type { Host } from '@shell/environment';
import { describeClient } from './describe-client';

// Each build's configuration in angular.json defines these two.
declare const BUILD_SOURCE: 'app' | 'web';
declare const BUILD_SERVICES: 'oracle' | 'node';

export const environment = describeClient(BUILD_SOURCE, BUILD_SERVICES);

export const host: Host = {};
