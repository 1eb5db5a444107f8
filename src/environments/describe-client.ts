import { describeRoot } from '@shell/app-module';
import type { Areas, Environment } from '@shell/environment';

/** One line for each area: `xModule: () => import('../app/x/x-module').then((file) => file.xModule)`. */
const areas: Areas = {
  colabModule: () => import('@app/colaborador/colaborador-module').then((file) => file.colabModule),
  timegestModule: () => import('@app/timegest/timegest-module').then((file) => file.timegestModule),
  expModule: () => import('@app/expenses/expenses-module').then((file) => file.expModule),
  workflowModule: () => import('@app/workflow/workflow-module').then((file) => file.workflowModule),
  comunicacaoModule: () =>
    import('@app/news/comunicacao-module').then((file) => file.comunicacaoModule),
};

/** What the portal opens with, unless an organisation's menu says otherwise. */
const firstScreen = [
  () => areas.colabModule?.(),
  () => import('@app/colaborador/pessoal/pessoal-mobile'),
];

/** What every build shares. */
export function describeClient(
  source: Environment['source'],
  services: Environment['services'],
): Environment {
  const appModule = describeRoot(areas, firstScreen);
  return { production: true, appName: 'Tarvelo', source, services, appModule, ...areas };
}
