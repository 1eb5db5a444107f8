import type { Routes } from '@angular/router';
import { BusinessCardService } from './example/business-card-service';

export default [
  // The example screen
  {
    path: 'Exemplo',
    providers: [BusinessCardService],
    loadComponent: () => import('./example/example-tab').then((m) => m.ExampleTab),
  },

  // Fields
  {
    path: 'Campos',
    loadComponent: () => import('./fields/sample-fields').then((m) => m.SampleFields),
  },

  // Files
  {
    path: 'Ficheiros',
    loadComponent: () => import('./files/sample-files').then((m) => m.SampleFiles),
  },

  // Consents and their editor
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

  // Clocking
  {
    path: 'Ponto',
    loadComponent: () => import('./clocking/sample-clocking').then((m) => m.SampleClocking),
  },

  // Time requests
  { path: 'Pedidos', loadChildren: () => import('./requests/requests.routes') },

  // The team's consults
  { path: 'Equipa', loadChildren: () => import('./team/team.routes') },

  // Steppers
  {
    path: 'Passos',
    loadComponent: () => import('./steps/steps-sample').then((m) => m.StepsSample),
  },

  // The calendar
  { path: 'Calendario', loadChildren: () => import('./calendar/calendar.routes') },

  // The month and the year of schedules
  {
    path: 'Turnos',
    loadComponent: () => import('./schedules/sample-schedules').then((m) => m.SampleSchedules),
  },

  // Grids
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
