import type { Route } from '@angular/router';
import type { MenuItemList } from '@framework/frame/toolbar/menu-item';
import routes from './sample.routes';

/** The Portuguese labels that differ from the page's path. */
const IN_PORTUGUESE: Record<string, string> = {
  Calendario: 'Calendário',
  TabelaLocal: 'Tabela local',
};
const IN_ENGLISH: Record<string, string> = {
  Amostras: 'Samples',
  Exemplo: 'Example',
  Campos: 'Fields',
  Ficheiros: 'Files',
  Consentimentos: 'Consents',
  Perguntas: 'Questions',
  Ponto: 'Clocking',
  Pedidos: 'Requests',
  Equipa: 'Team',
  Passos: 'Steps',
  Calendario: 'Calendar',
  Turnos: 'Shifts',
  Tabela: 'Table',
  TabelaLocal: 'Local table',
  Erros: 'Errors',
};

/** The sample area's entry, last in the menu, with a sub-entry for each of its routes. */
export function sampleMenu(language: string): MenuItemList {
  const entry = (path: string, route: string, order: number) => ({
    name: route,
    label: (language === 'en' ? IN_ENGLISH : IN_PORTUGUESE)[path] ?? path,
    route,
    order,
    type: '9',
    visible: true,
  });
  const subMenus = routes.map(({ path = '' }: Route, order) =>
    entry(path, `Amostras/${path}`, order),
  );
  return [{ ...entry('Amostras', 'Amostras', 90), icon: 'science', subMenus }];
}
