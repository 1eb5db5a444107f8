import { ownTexts } from '@core/config/own-texts';

const pt = {
  previous: { W: 'Semana anterior', M: 'Mês anterior', Y: 'Ano anterior' },
  next: { W: 'Semana seguinte', M: 'Mês seguinte', Y: 'Ano seguinte' },
  who: 'Nome',
  move: 'Mover',
  moveUp: 'Mover para cima',
  moveDown: 'Mover para baixo',
  place: (name: string, place: number, count: number) => `${name}: linha ${place} de ${count}`,
  remove: 'Remover',
  removeAll: 'Remover todos',
  filters: 'Procurar e adicionar colaboradores',
  people: 'Colaboradores',
};

const en: typeof pt = {
  previous: { W: 'Previous week', M: 'Previous month', Y: 'Previous year' },
  next: { W: 'Next week', M: 'Next month', Y: 'Next year' },
  who: 'Name',
  move: 'Move',
  moveUp: 'Move up',
  moveDown: 'Move down',
  place: (name, place, count) => `${name}: row ${place} of ${count}`,
  remove: 'Remove',
  removeAll: 'Remove all',
  filters: 'Find and add employees',
  people: 'Employees',
};

export const injectPlannerTexts = () => ownTexts({ pt, en });
