import type { Routes } from '@angular/router';
import { LoginGuard } from './login-guard';

/** For the top level, after the application's own routes. */
export const authRoutes: Routes = [
  {
    path: 'auth',
    canActivate: [LoginGuard],
    runGuardsAndResolvers: 'always',
    loadComponent: () => import('./sign-in/kel-ng-auth-form').then((m) => m.KelNgAuthForm),
  },
  {
    path: 'login',
    canActivate: [LoginGuard],
    runGuardsAndResolvers: 'always',
    loadComponent: () => import('./sign-in/kel-ng-auth-login').then((m) => m.KelNgAuthLogin),
  },
  {
    path: 'noAccess',
    loadComponent: () => import('./sign-in/kel-ng-auth-noaccess').then((m) => m.KelNgAuthNoaccess),
  },
];
