import type { PipeTransform } from '@angular/core';
import {
  CustomBooleanPipe,
  CustomCurrencyPipe,
  CustomDatePipe,
  CustomDomainPipe,
  CustomNumericPipe,
  CustomOrdinalPipe,
  CustomTimePipe,
} from './display-pipes';

const flag = new CustomBooleanPipe();
flag.setLabels('all', 'yes', 'no');

it.each<[string, PipeTransform, unknown[], string[]]>([
  [
    'dates',
    new CustomDatePipe(),
    ['2024-03.-05', '2024-03-05T10:00:00.000', null],
    ['2024-03-05', '2024-03-05', ''],
  ],
  [
    'times',
    new CustomTimePipe(),
    ['-1:30', '8:5', '130:00', ''],
    ['-01:30', '08:05', '130:00', ''],
  ],
  ['numbers', new CustomNumericPipe(), ['1.234.5', 12.5, 0, null], ['1,234.5', '12,5', '0', '']],
  [
    'amounts',
    new CustomCurrencyPipe(),
    ['1.234.567,8', '1 000,00', 12.5, ''],
    ['1\u00a0234\u00a0567,80', '1\u00a0000,00', '12,50', ''],
  ],
  [
    'ordinals',
    new CustomOrdinalPipe(),
    [0, 1, '22', 3, 4, 12, 111],
    ['0th', '1st', '22nd', '3rd', '4th', '12th', '111th'],
  ],
  ['flags', flag, ['', undefined, true, false, 0], ['all', 'all', 'yes', 'no', 'no']],
  [
    'domain values',
    new CustomDomainPipe(),
    [{ meaning: 'Sim' }, {}, 'S', null],
    ['Sim', '', 'S', ''],
  ],
])('shows %s', (_, pipe, values, texts) => {
  expect(values.map((value) => pipe.transform(value))).toEqual(texts);
});
