import { sampleHost } from '../app/sample/sample-host';
import { describeClient } from './describe-client';

// The demo's page server says what kind of client this is, so that one build can show all four.
const { source, services } = document.documentElement.dataset;

export const environment = describeClient(
  source === 'web' ? 'web' : 'app',
  services === 'node' ? 'node' : 'oracle',
);

export const host = sampleHost;
