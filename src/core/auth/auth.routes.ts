import type { Routes } from '@angular/router';
import { LoginGuard } from './login-guard';
import { KelNgAuthForm } from './sign-in/kel-ng-auth-form';
import { KelNgAuthLogin } from './sign-in/kel-ng-auth-login';

/** For the top level, after the application's own routes. The sign-in page is the first load. */
export const authRoutes: Routes = [
  {
    path: 'auth',
    canActivate: [LoginGuard],
    runGuardsAndResolvers: 'always',
    component: KelNgAuthForm,
  },
  {
    path: 'login',
    canActivate: [LoginGuard],
    runGuardsAndResolvers: 'always',
    component: KelNgAuthLogin,
  },
  {
    path: 'noAccess',
    loadComponent: () => import('./sign-in/kel-ng-auth-noaccess').then((m) => m.KelNgAuthNoaccess),
  },
];
