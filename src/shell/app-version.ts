/** The version that the settings screen and the error reports name. */
export const APP_VERSION = '3.20.0';
