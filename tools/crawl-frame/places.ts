import { readFileSync } from 'node:fs';
import { nameOf, pressing, type Step } from './screen';

/** A screen, a tab, a form or a menu: a route of the portal, and the clicks from there. */
export interface Place {
  route: string;
  steps: Step[];
}

interface Entry {
  route: string;
  subMenus?: Entry[];
}

const MENU = 'src/app/viewconfigs/pt/menu-mobile.viewconfig.json';
const menu = (JSON.parse(readFileSync(MENU, 'utf8')) as { menu: Entry[] }).menu;

export const AREAS = menu.map(({ route }) => route);

export const titleOf = ({ route, steps }: Place) => [route, ...steps.map(nameOf)].join(' › ');

/**
 * Returns the places that `name` stands for: all screens of a menu area, or a single place. That is
 * a route with the names of what to click there, such as "Amostras/Pedidos > Ausência".
 */
export function placesOf(name: string): Place[] {
  const area = menu.find(({ route }) => route === name);
  if (area) return (area.subMenus ?? [area]).map(({ route }) => ({ route, steps: [] }));
  const [route, ...presses] = name.split(/\s*>\s*/);
  return [{ route, steps: presses.map(pressing) }];
}
