import { CustomBooleanPipe } from '@framework/pipes/display-pipes';
import { cellText } from './column-types';

it.each([
  [undefined, ''],
  [null, ''],
  ['', ''],
  [false, 'Não'],
  [true, 'Sim'],
])('a yes/no cell that holds %j reads "%s"', (cell, text) => {
  const pipe = new CustomBooleanPipe();
  pipe.setLabels('Todos', 'Sim', 'Não');
  expect(cellText(cell, { type: 'boolean', pipe })).toBe(text);
});
