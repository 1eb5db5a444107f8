import { describeRoot } from '@shell/app-module';
import type { Areas, Environment, Screens } from '@shell/environment';

/** The areas of this build. An area without a line here has no route. */
const areas: Areas = {
  colabModule: () => import('@app/colaborador/colaborador-module').then((file) => file.colabModule),
  timegestModule: () => import('@app/timegest/timegest-module').then((file) => file.timegestModule),
  expModule: () => import('@app/expenses/expenses-module').then((file) => file.expModule),
  workflowModule: () => import('@app/workflow/workflow-module').then((file) => file.workflowModule),
  comunicacaoModule: () =>
    import('@app/news/comunicacao-module').then((file) => file.comunicacaoModule),
};

/**
 * The menu's screens, by route, except those that load with their area. The first one should be the
 * screen that most menus open first: the portal opens it before the menu has loaded.
 */
const screens: Screens = {
  'Colaborador/Pessoal': () => import('@app/colaborador/pessoal/pessoal-mobile'),
  'Colaborador/Empresarial': () => import('@app/colaborador/empresarial/empresarial'),
  'Colaborador/Profissional': () => import('@app/colaborador/profissional/professional'),
  'Colaborador/Documentos': () => import('@app/colaborador/documentos/documentos-mobile'),
  'Colaborador/Processamento': () => import('@app/colaborador/processamento/processamento-mobile'),
  'Colaborador/Aniversarios': () => import('@app/colaborador/aniversarios/aniversario'),
  'GestaoTempo/Calendario': () => import('@app/timegest/calendar/calendario'),
  'GestaoTempo/Ferias': () => import('@app/timegest/team/holidays-consult'),
  'GestaoTempo/Horario': () => import('@app/timegest/schedules/schedule-screen'),
  'GestaoTempo/Assiduidade': () => import('@app/timegest/attendance/attendance-screen'),
  'GestaoTempo/Marcacoes': () => import('@app/timegest/markings/latest-markings'),
  'Despesas/Relatorio': () => import('@app/expenses/report/relatorio-mobile'),
  'Despesas/Adiantamento': () => import('@app/expenses/advances/advances-screen'),
  'Despesas/Viagens': () => import('@app/expenses/travels/travel-tabs'),
};

/** The environment of a build. Environments differ only in these two parameters. */
export function describeClient(
  source: Environment['source'],
  services: Environment['services'],
): Environment {
  const appModule = describeRoot(areas, screens);
  return { production: true, appName: 'Tarvelo', source, services, appModule, ...areas };
}
