import type { Routes } from '@angular/router';
import { LoginGuard } from './login-guard';
import { KelNgAuthForm } from './sign-in/sign-in-form';
import { KelNgAuthLogin } from './sign-in/sign-in-page';

/** Top-level routes, to add after the application's own. The sign-in page is in the first load. */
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
    loadComponent: () => import('./sign-in/no-access').then((m) => m.KelNgAuthNoaccess),
  },
];
