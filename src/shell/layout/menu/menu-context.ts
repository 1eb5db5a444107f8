import type { MenuItem } from '@framework/frame/toolbar/menu-item';

/** The parts of `KelMenu` that the components of its levels use. */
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
