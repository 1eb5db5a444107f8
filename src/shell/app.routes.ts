import { inject, type Type } from '@angular/core';
import type { CanActivate, CanDeactivateFn, Route, Routes } from '@angular/router';
import { AuthGuard } from '@core/auth/auth-guard';
import { AuthService } from '@core/auth/auth-service';
import { ConfigGuard } from '@core/config/config-guard';
import { UnsavedForms } from '@core/unsaved-forms';
import type { AreaLoader, Areas } from './environment';
import { WelcomeGuard } from './welcome/welcome-guard';

export const AREA_PATHS: Record<string, keyof Areas> = {
  Comunicacao: 'comunicacaoModule',
  Colaborador: 'colabModule',
  GestaoTempo: 'timegestModule',
  FluxosTrabalho: 'workflowModule',
  Despesas: 'expModule',
};

export const portal = () => import('./portal/portal').then((file) => file.AppSuiteMobile);
const settings = () => import('./settings/settings').then((file) => file.AppConfig);

/**
 * Asks before unsaved changes are lost. After a lost session, a screen that waits for its user to
 * sign in again (`held`) can't be left at all. Never stops a navigation to the same address: the
 * screen stays open then, and the router needs such a navigation to undo a cancelled "back".
 */
const leaveForms: CanDeactivateFn<unknown> = (_screen, _route, { url }, next) =>
  url === next.url || (!inject(AuthService).held() && inject(UnsavedForms).mayGoOn());

/**
 * Runs the guards at every navigation. By default, the router skips those of a route that it
 * doesn't leave.
 */
function guarded(guard: Type<CanActivate>): Route {
  return {
    canActivate: [guard],
    canDeactivate: [leaveForms],
    runGuardsAndResolvers: 'always',
  };
}

export function rootRoutes(areas: Areas): Routes {
  return [
    {
      path: 'fenwa',
      ...guarded(AuthGuard),
      loadComponent: portal,
      children: [
        {
          path: 'noAccess',
          loadComponent: () =>
            import('@core/auth/sign-in/no-access').then((file) => file.KelNgAuthNoaccess),
        },
        { path: 'config', loadComponent: settings },
        {
          path: 'profile',
          loadComponent: () =>
            import('@core/auth/profile/profile').then((file) => file.KelNgAuthProfile),
        },
        ...Object.entries(AREA_PATHS).flatMap(([path, field]) =>
          areas[field] ? [areaRoute(path, areas[field])] : [],
        ),
      ],
    },
    { path: '', pathMatch: 'full', redirectTo: '/welcome' },
    {
      path: 'welcome',
      ...guarded(WelcomeGuard),
      loadComponent: () => import('./welcome/welcome').then((file) => file.AppWelcome),
    },
    { path: 'auth', pathMatch: 'full', redirectTo: '/login' },
    { path: 'config', ...guarded(ConfigGuard), loadComponent: settings },
  ];
}

/**
 * The area's services are on an inner route, whose injector the router keeps. So they stay when the
 * user leaves the area.
 */
function areaRoute(path: string, load: AreaLoader): Route {
  return {
    path,
    loadChildren: async () => {
      const { providers, routes, startsWithoutMask } = await load();
      return [{ path: '', providers, data: { startsWithoutMask }, children: routes }];
    },
  };
}
