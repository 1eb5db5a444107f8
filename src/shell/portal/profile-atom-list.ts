import type { MenuItemList } from '@framework/frame/toolbar/menu-item';

/** The rights that the portal itself checks. */
export const ProfileAtomList: MenuItemList = [
  { name: 'superUser', atomo: 'VORMI_SUPER_USER' },
  { name: 'uiConfigs', atomo: 'FW_UI_CONFIGS_ACCESS' },
];
