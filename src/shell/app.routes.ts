import type { Route, Routes } from '@angular/router';
import type { AreaLoader, Areas } from './environment';

const AREA_PATHS: Record<string, keyof Areas> = {
  Comunicacao: 'comunicacaoModule',
  Colaborador: 'colabModule',
  GestaoTempo: 'timegestModule',
  FluxosTrabalho: 'workflowModule',
  Despesas: 'expModule',
};

export function rootRoutes(areas: Areas): Routes {
  return [
    {
      path: 'fenwa',
      children: Object.entries(AREA_PATHS).flatMap(([path, field]) =>
        areas[field] ? [areaRoute(path, areas[field])] : [],
      ),
    },
  ];
}

/** The router keeps the inner route's injector, so an area's services outlive a visit. */
function areaRoute(path: string, load: AreaLoader): Route {
  return {
    path,
    loadChildren: async () => {
      const { providers, routes } = await load();
      return [{ path: '', providers, children: routes }];
    },
  };
}
