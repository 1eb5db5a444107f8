import { InjectionToken } from '@angular/core';

/** One menu entry, the same in the shipped file and in the server's rows. */
export interface MenuItem {
  /** Its identity: the server's rows are matched by it. */
  name: string;
  label?: string;
  icon?: string;
  order?: number | string;
  /** "9": the menu may open this entry by itself. */
  type?: string;
  /** Preferred among its siblings. */
  default?: boolean | null;
  visible?: boolean;
  enabled?: boolean;
  /** Below the main route. */
  route?: string;
  /** Opened in a new window, in place of a route. */
  link?: string;
  /** The functionality code that a user needs to see this entry. A number is no code. */
  atomo?: string | number;
  viewName?: string;
  /** In a server's row: the entry under which it goes. */
  parentName?: string;
  subMenus?: MenuItemList;
  /** 0 at the top. */
  level?: number;
  parent?: MenuItem;
  /** On a selected entry: the one whose sub-entries the second level lists. */
  menuParent?: MenuItem;
}

export type MenuItemList = MenuItem[];

/** Top-level entries that a host adds to the shipped menu, made anew for each load. */
export const HOST_MENU = new InjectionToken<(language: string) => MenuItemList>('host menu', {
  factory: () => () => [],
});
