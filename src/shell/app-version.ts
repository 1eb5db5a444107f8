import { version } from '../../package.json';

/** The version that the settings screen and the error reports name. */
export const APP_VERSION = version;
