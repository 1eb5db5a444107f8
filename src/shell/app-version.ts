import { version } from '../../package.json';

/** The app's version, shown in the menu and the settings, and sent with error reports. */
export const APP_VERSION = version;
