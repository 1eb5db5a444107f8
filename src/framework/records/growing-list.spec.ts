import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { screenOf } from '@testing/screen-of';
import { setUpClient } from '@testing/test-client';
import { GrowingList } from './growing-list';
import { MoreCards } from './more-cards';

const THIRTY = Array.from({ length: 30 }, (_, index) => index);

function listAt(pixels: number) {
  setUpClient({}, [provideRouter([]), screenOf(pixels).provider]);
  vi.useFakeTimers();
  const list = TestBed.runInInjectionContext(() => new GrowingList<number>());
  list.set(THIRTY);
  TestBed.createComponent(MoreCards).componentRef.setInput('list', list);
  const scrollTo = (scrollTop: number) => {
    const target = { scrollTop, scrollHeight: 1000, clientHeight: 600 };
    TestBed.inject(ToolbarService).setContentScroll({ target } as unknown as Event);
  };
  return { list, scrollTo };
}

afterEach(() => vi.useRealTimers());

it.each([
  [360, 4],
  [700, 8],
  [1280, 12],
])('at %i px adds %i cards, once, a second after the end is nearly reached', (pixels, slice) => {
  const { list, scrollTo } = listAt(pixels);
  scrollTo(390);
  expect(list.loadingMore()).toBe(false);
  scrollTo(398.5);
  vi.advanceTimersByTime(999);
  scrollTo(400);
  expect(list.visible()).toHaveLength(slice);
  vi.advanceTimersByTime(5000);
  expect([list.visible().length, list.loadingMore()]).toEqual([2 * slice, false]);
});

it('follows a signal: as many items stay visible as before, until the list was empty', () => {
  setUpClient({}, [provideRouter([]), screenOf(360).provider]);
  const items = signal(THIRTY);
  const list = TestBed.runInInjectionContext(() => new GrowingList(items, 10));
  const shown = (next: number[]) => (items.set(next), list.visible().length);
  expect(shown(THIRTY)).toBe(10);
  list.reach(15);
  expect([THIRTY.toReversed(), [], THIRTY].map(shown)).toEqual([15, 0, 10]);
});

it('cancels a waiting step when `set` replaces the items', () => {
  const { list } = listAt(360);
  list.loadMore();
  list.set(THIRTY.toReversed());
  vi.advanceTimersByTime(5000);
  expect(list.visible()).toEqual([29, 28, 27, 26]);
});
