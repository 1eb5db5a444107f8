import type { Routes } from '@angular/router';
import { ConfigGuard } from './config-guard';

/** The server form as a page, for an application without a "config" route of its own. */
export const configRoutes: Routes = [
  {
    path: 'config',
    canActivate: [ConfigGuard],
    runGuardsAndResolvers: 'always',
    loadComponent: () => import('./server-form/server-form').then((file) => file.KelNgConfig),
  },
];
