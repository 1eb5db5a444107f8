import { TestBed } from '@angular/core/testing';
import { returnsLate } from './returns-late';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Each step: the event, whether the page is hidden and has the focus then, and the minutes until the next. */
type Step = [type: string, hidden: boolean, focus: boolean, minutes?: number];

it.each<[string, boolean, Step[]]>([
  [
    'a short look elsewhere',
    false,
    [
      ['visibilitychange', true, false, 2],
      ['visibilitychange', false, true],
    ],
  ],
  [
    'a phone in the pocket',
    true,
    [
      ['visibilitychange', true, false, 120],
      ['visibilitychange', false, true],
    ],
  ],
  [
    'work in a window beside this one',
    true,
    [
      ['blur', false, false, 120],
      ['focus', false, true],
    ],
  ],
  [
    'the same after this one was uncovered',
    true,
    [
      ['visibilitychange', true, false, 1],
      ['visibilitychange', false, false, 120],
      ['focus', false, true],
    ],
  ],
])('after %s it emits: %s', (_, emits, steps) => {
  const returned = vi.fn();
  TestBed.runInInjectionContext(() => returnsLate().subscribe(returned));
  for (const [type, hidden, focus, minutes = 0] of steps) {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
    vi.spyOn(document, 'hasFocus').mockReturnValue(focus);
    (type === 'visibilitychange' ? document : window).dispatchEvent(new Event(type));
    vi.setSystemTime(Date.now() + minutes * 60_000);
  }
  expect(returned).toHaveBeenCalledTimes(Number(emits));
});
