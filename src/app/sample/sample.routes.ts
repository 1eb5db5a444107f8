import type { Routes } from '@angular/router';
import { BusinessCardService } from './example/business-card-service';

export default [
  {
    path: 'Exemplo',
    providers: [BusinessCardService],
    loadComponent: () => import('./example/example-tab').then((m) => m.ExampleTab),
  },
  {
    path: 'Campos',
    loadComponent: () => import('./fields/sample-fields').then((m) => m.SampleFields),
  },
  {
    path: 'Ficheiros',
    loadComponent: () => import('./files/sample-files').then((m) => m.SampleFiles),
  },
  {
    path: 'Consentimentos',
    loadChildren: () => import('./consents/consents.routes').then((m) => m.userRoutes),
  },
  {
    path: 'Perguntas',
    loadChildren: () => import('./consents/consents.routes').then((m) => m.adminRoutes),
  },
  {
    path: 'Editor',
    loadComponent: () => import('./editor/sample-editor').then((m) => m.SampleEditor),
  },
  {
    path: 'Ponto',
    loadComponent: () => import('./clocking/sample-clocking').then((m) => m.SampleClocking),
  },
  { path: 'Pedidos', loadChildren: () => import('./requests/requests.routes') },
  { path: 'Equipa', loadChildren: () => import('./team/team.routes') },
  {
    path: 'Passos',
    loadComponent: () => import('./steps/steps-sample').then((m) => m.StepsSample),
  },
  { path: 'Calendario', loadChildren: () => import('./calendar/calendar.routes') },
  {
    path: 'Turnos',
    loadComponent: () => import('./schedules/sample-schedules').then((m) => m.SampleSchedules),
  },
  {
    path: 'Tabela',
    loadComponent: () => import('./tables/purchase-list').then((m) => m.PurchaseList),
  },
  {
    path: 'TabelaLocal',
    loadComponent: () => import('./tables/local-tables').then((m) => m.LocalTables),
  },
  {
    path: 'Erros',
    loadComponent: () => import('@framework/grid/errors/error-list').then((m) => m.ErrorList),
  },
] satisfies Routes;
