import { EventFilterPipe, EventSortPipe } from './event-pipes';

const ITEMS = [
  { id: 1, description: 'Férias de verão', isFullDay: true, class: 'a', rank: 2 },
  { id: 2, description: 'Consulta', isFullDay: true, class: 'b', rank: 1 },
  { id: 3, description: 'FÉRIAS', isFullDay: false, class: 'c', rank: 2 },
];
const ids = (items: typeof ITEMS) => items.map(({ id }) => id);

it.each([
  [{ description: 'férias' }, [1, 3]],
  [{ isFullDay: true, description: 'férias' }, [1, 2]],
  [{ description: 'férias', isFullDay: true }, [1]],
  [{ rank: 1, class: 'x', unknown: 'x', id: '3' }, [2]],
  [undefined, [1, 2, 3]],
])('eventfilter by %j keeps %j', (filter, kept) => {
  expect(ids(new EventFilterPipe().transform(ITEMS, filter))).toEqual(kept);
});

it('eventsort orders the list itself, and keeps equal items as they stood', () => {
  const list = [...ITEMS];
  new EventSortPipe().transform(list, 'rank');
  expect(ids(list)).toEqual([2, 1, 3]);
});
