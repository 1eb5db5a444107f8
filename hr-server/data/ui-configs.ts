import { perOrganisation } from '../organisation';
import type { Upload } from '../route';

/** What a new app's configuration starts with, and what synchronising adds where it is missing. */
export const TEMPLATE = {
  locale: 'pt',
  theme: 'kelbrant-theme',
  usersACLimit: 15,
  consoleLog: false,
};

/** App name → its client UI configuration. */
export const appConfigs = perOrganisation((org) => new Map([['Tarvelo', org.uiConfig]]));

/** App name → the logo that replaces the drawn one. */
export const uploadedLogos = perOrganisation(() => new Map<string, Upload>());
