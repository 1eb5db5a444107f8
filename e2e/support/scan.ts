import { readFileSync } from 'node:fs';

/** A picture to attach. */
export const SCAN = readFileSync('hr-server/data/sample-scan.png');
