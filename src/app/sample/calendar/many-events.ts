const TYPES = [
  ['ABS', 'absence'],
  ['HOL', 'holiday'],
  ['EXW', 'extra-work'],
  ['TSK', 'task'],
  ['GFOSESS', 'rez-sessoes'],
];

/**
 * `count` all-day events, spread over a year; a tenth of them last several days. The benchmark
 * `tools/bench/calendar.ts` uses them too.
 */
export function manyEvents(count: number, year: number) {
  return Array.from({ length: count }, (_, index) => {
    const [type, css] = TYPES[(index >> 3) % TYPES.length];
    const first = 1 + ((index * 37) % 365);
    const further = index % 10 ? 0 : 1 + (index % 7);
    return {
      title: `#${index + 1}`,
      type,
      css,
      first: new Date(year, 0, first),
      last: new Date(year, 0, first + further),
    };
  });
}
