type Texts = [pt: string, en: string];

export interface MenuRow {
  name: string;
  label: Texts;
  [field: string]: unknown;
}

const link = (name: string, icon: string, order: number, label: Texts) => ({
  name,
  label,
  icon,
  order: String(order),
  visible: true,
  link: `intranet/${name}`,
});

/** What each organisation changes in the shipped menu, and adds to it. */
export const menuRows: Record<string, MenuRow[]> = {
  acme: [
    link('guia', 'menu_book', 95, ['Guia do colaborador', 'Employee handbook']),
    {
      ...link('administracao', 'admin_panel_settings', 96, ['Administração', 'Administration']),
      atomo: 'ACME_ADMINISTRATION',
    },
  ],
  beta: [
    { name: 'pessoal', parentName: 'colaborador', label: ['Os meus dados', 'My details'] },
    {
      ...link('regulamento', 'gavel', 20, ['Regulamento interno', 'Staff rules']),
      parentName: 'colaborador',
    },
  ],
};
