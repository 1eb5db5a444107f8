import type { MenuItem } from '@framework/frame/toolbar/menu-item';

/** What the levels of the menu ask of the whole. */
export interface MenuContext {
  themeClass(): string;
  customRoute(): unknown;
  selectedMenu(): MenuItem | undefined;
  isMenuActive(route: string | undefined): boolean;
  hrefOf(entry: MenuItem): string;
  setMenu(entry: MenuItem | undefined, navigate: boolean): void;
  follow(entry: MenuItem, click: MouseEvent): void;
  openLeft(): void;
}
