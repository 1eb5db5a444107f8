import type { Routes } from '@angular/router';
import { ConfigGuard } from './config-guard';

/** The bare form, for a host without a settings screen of its own. */
export const configRoutes: Routes = [
  {
    path: 'config',
    canActivate: [ConfigGuard],
    runGuardsAndResolvers: 'always',
    loadComponent: () => import('./server-form/server-form').then((file) => file.KelNgConfig),
  },
];
