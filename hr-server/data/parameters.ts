import { perOrganisation } from '../organisation';

/** Each organisation's parameters by name. */
export const parametersOf = perOrganisation(
  (org) =>
    new Map([
      ['FW_DATE_MASK', org.code === 'acme' ? 'dd-mm-yyyy' : 'yyyy-mm-dd'],
      ['FW_UI_CONFIG_LANGS', 'PT,EN'],
    ]),
);
