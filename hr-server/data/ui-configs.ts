import { perOrganisation } from '../organisation';
import type { Upload } from '../route';

/** The initial configuration of a new app. The `sync` call adds these keys if they're missing. */
export const TEMPLATE = {
  locale: 'pt',
  theme: 'kelbrant-theme',
  usersACLimit: 15,
  consoleLog: false,
};

/** App name → its client UI configuration. */
export const appConfigs = perOrganisation((org) => new Map([['Tarvelo', org.uiConfig]]));

/** App name → the uploaded logo, which replaces the default one. */
export const uploadedLogos = perOrganisation(() => new Map<string, Upload>());
