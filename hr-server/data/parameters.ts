import { added } from '../additions';
import { perOrganisation } from '../organisation';

export const parametersOf = perOrganisation(
  (org) =>
    new Map<string, string>([
      ['FW_DATE_MASK', org.code === 'acme' ? 'dd-mm-yyyy' : 'yyyy-mm-dd'],
      ['FW_UI_CONFIG_LANGS', 'PT,EN'],
      ...added(org, 'parameters').flatMap((some) => Object.entries(some)),
    ]),
);
