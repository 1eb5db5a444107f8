import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { setUpClient } from '@testing/test-client';
import { RepeatedPresses } from './presses';

const PAGE = `
  <button id="page"></button>
  <mat-form-field><mat-select id="next-list"></mat-select></mat-form-field>
  <div class="cdk-overlay-backdrop" id="backdrop"></div>
  <div class="cdk-overlay-pane"><button id="option"></button><button id="next-option"></button></div>
`;

function click(id: string, detail: number, pointerType = 'mouse', timeStamp = 0): boolean {
  const clicked = vi.fn();
  const target = document.getElementById(id)!;
  target.addEventListener('click', clicked, { once: true });
  const how = { pointerType, detail, bubbles: true, cancelable: true };
  const press = new PointerEvent('click', how);
  target.dispatchEvent(Object.defineProperty(press, 'timeStamp', { value: timeStamp }));
  return clicked.mock.calls.length > 0;
}

describe('a double click', () => {
  beforeEach(() => {
    setUpClient();
    TestBed.inject(RepeatedPresses);
    const page = document.body.appendChild(document.createElement('div'));
    page.innerHTML = PAGE;
    return () => page.remove();
  });

  it.each([
    ['page', 'page', true],
    ['page', 'backdrop', false],
    ['option', 'page', false],
    ['option', 'next-option', true],
  ])('on "%s" and then "%s": the second click counts: %s', (first, second, counts) => {
    expect([click(first, 1), click(second, 2)]).toEqual([true, counts]);
    expect(click(second, 1)).toBe(true);
  });

  it.each([
    ['touch', 350, 'next-list', true],
    ['touch', 120, 'next-list', false],
    ['touch', 350, 'page', false],
    ['mouse', 350, 'next-list', false],
  ])(
    'by %s on an option and %i ms later on "%s": the second counts: %s',
    (type, ms, id, counts) => {
      click('option', 1, type);
      expect(click(id, 2, type, ms)).toBe(counts);
    },
  );

  it('does not act on the screen that it has opened, nor does a held Enter', async () => {
    TestBed.inject(Router).resetConfig([{ path: 'next', children: [] }]);
    click('page', 1);
    await TestBed.inject(Router).navigateByUrl('next');
    expect(click('page', 2)).toBe(false);
    const held = new KeyboardEvent('keydown', { key: 'Enter', repeat: true, cancelable: true });
    expect(document.dispatchEvent(held)).toBe(false);
  });
});
