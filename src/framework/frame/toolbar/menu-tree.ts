import type { MenuItem, MenuItemList } from './menu-item';

/** Merges the server's `rows` into the entries of `list`. Removes each merged row from `rows`. */
export function mergeRows(list: MenuItemList, rows: MenuItemList): MenuItemList {
  const take = (row: MenuItem) => rows.splice(rows.indexOf(row), 1)[0];
  for (const entry of list) {
    const namesake = rows.find((row) => row.name === entry.name);
    if (namesake) Object.assign(entry, take(namesake));

    for (const row of rows.filter(({ parentName }) => parentName && parentName === entry.name)) {
      entry.subMenus ??= [];
      if (!entry.subMenus.some((child) => child.name === row.name)) entry.subMenus.push(take(row));
    }
    if (entry.subMenus) mergeRows(entry.subMenus, rows);
  }
  return list;
}

/** Sorts a level and those below it, in place, and sets the entries' missing fields. */
export function orderLevel(list: MenuItemList, level: number, parent?: MenuItem): MenuItemList {
  list.sort((a, b) => position(a) - position(b));
  for (const entry of list) {
    if (entry.subMenus) orderLevel(entry.subMenus, level + 1, entry);
    entry.enabled ??= true;
    for (const key of ['link', 'route', 'atomo', 'viewName'] as const) entry[key] ||= '';
    entry.level = level;
    entry.parent = parent;
    if (!list.some((sibling) => sibling.default)) entry.default ??= true;
  }
  return list;
}

/** The visible entries, on all levels, that need a right. */
export function guardedEntries(list: MenuItemList): MenuItemList {
  return list.flatMap((entry) => [
    ...guardedEntries(entry.subMenus ?? []),
    ...(entry.visible && needsRight(entry) ? [entry] : []),
  ]);
}

/** The entry of a level that the menu opens when the user hasn't chosen any. */
export function defaultOf(list: MenuItemList = []): MenuItem | undefined {
  const choices = list.filter((entry) => entry.visible && String(entry.type) === '9');
  return choices.find((entry) => entry.default) ?? choices[0];
}

/**
 * The route that the menu will open first, or `undefined` if that isn't certain, such as when it
 * depends on the user's rights.
 */
export function certainFirstRoute(menu: MenuItemList): string | undefined {
  const area = defaultOf(menu);
  const screen = area?.subMenus ? defaultOf(area.subMenus) : area;
  if (!area || !screen || screen.subMenus || [area, screen].some(needsRight)) return undefined;
  return screen.route;
}

export function entryAt(route: string, list: MenuItemList): MenuItem | undefined {
  let found: MenuItem | undefined;
  for (const entry of list) {
    // A sub-entry that shares its parent's route is the screen shown there, so it wins.
    const below =
      entry.route && route.includes(entry.route) ? entryAt(route, entry.subMenus ?? []) : undefined;
    if (entry.route === route) return below ?? entry;
    found = below ?? found;
  }
  return found;
}

export function entryAbove(route: string, list: MenuItemList): MenuItem | undefined {
  const entry = list.find((candidate) => candidate.route && route.startsWith(candidate.route));
  return entry && (entryAbove(route, entry.subMenus ?? []) ?? entry);
}

function needsRight({ atomo }: MenuItem): boolean {
  return Number.isNaN(Number(atomo || 0));
}

/** An entry without a numeric order goes last. */
function position({ order }: MenuItem): number {
  const number = parseFloat(String(order));
  return Number.isNaN(number) ? Number.MAX_SAFE_INTEGER : number;
}
