import { InjectionToken } from '@angular/core';

/** One menu entry, from the shipped file or from the server's rows. */
export interface MenuItem {
  /** Identifies the entry. A server's row with the same name changes it. */
  name: string;
  label?: string;
  icon?: string;
  order?: number | string;
  /** "9" if the menu may open this entry when the user hasn't chosen any. */
  type?: string;
  /** Whether the menu prefers this entry to its siblings when the user hasn't chosen any. */
  default?: boolean | null;
  visible?: boolean;
  enabled?: boolean;
  /** Below the main route. */
  route?: string;
  /** Opened in a new window, in place of a route. */
  link?: string;
  /** The code of the right that the user needs to see this entry. A number is ignored. */
  atomo?: string | number;
  viewName?: string;
  /** In a server's row: the entry under which it goes. */
  parentName?: string;
  subMenus?: MenuItemList;
  /** 0 at the top. */
  level?: number;
  parent?: MenuItem;
  /** The entry whose sub-entries the menu's second level lists while this entry is selected. */
  menuParent?: MenuItem;
}

export type MenuItemList = MenuItem[];

/**
 * Creates the top-level entries that an organisation's own code adds to the shipped menu. Must
 * return new objects at each call, since loading the menu changes them.
 */
export const HOST_MENU = new InjectionToken<(language: string) => MenuItemList>('host menu', {
  factory: () => () => [],
});
