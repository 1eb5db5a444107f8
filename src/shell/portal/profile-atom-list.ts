import type { MenuItemList } from '@framework/frame/toolbar/menu-item';

/** The rights that the shell itself looks up in the profile, and so asks for at each profile load. */
export const ProfileAtomList: MenuItemList = [
  { name: 'superUser', atomo: 'VORMI_SUPER_USER' },
  { name: 'uiConfigs', atomo: 'FW_UI_CONFIGS_ACCESS' },
];
