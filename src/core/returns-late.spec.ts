import { TestBed } from '@angular/core/testing';
import { returnsLate } from './returns-late';

afterEach(() => vi.useRealTimers());

it.each([
  ['a short look elsewhere', ['visibilitychange'], 2, 0],
  ['a phone in the pocket', ['visibilitychange'], 120, 1],
  ['hours without a move on a page that stayed in view', ['pointermove'], 120, 1],
  ['a scroll on a touchpad, which moves no pointer', ['wheel'], 120, 1],
  ['continued work', ['keydown', 'pointerdown', 'pointermove'], 4, 0],
])('emits only after a long absence: %s', (_, signs, minutes, times) => {
  const returned = vi.fn();
  TestBed.runInInjectionContext(() => returnsLate().subscribe(returned));
  for (const type of signs) {
    vi.setSystemTime(Date.now() + minutes * 60_000);
    document.dispatchEvent(new Event(type));
  }
  expect(returned).toHaveBeenCalledTimes(times);
});
