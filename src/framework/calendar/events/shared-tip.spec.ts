import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settle } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { SharedTip } from './shared-tip';

@Component({
  imports: [SharedTip],
  template: `
    <div #days>
      <button [attr.data-tip]="hours()"><i></i></button>
    </div>
    <kel-shared-tip [area]="days" [delay]="0" />
  `,
})
class Days {
  readonly hours = signal<string | null>('09:00 - 18:00');
}

const shown = () => document.querySelector('.mat-mdc-tooltip-show')?.textContent.trim();

async function showDays() {
  // jsdom has no layout.
  document.elementFromPoint = () => null;
  const fixture = TestBed.createComponent(Days);
  await settle();
  const day: HTMLElement = fixture.nativeElement.querySelector('button');
  return { day, hours: fixture.componentInstance.hours };
}

/**
 * Sends the key to the document, and not to the body: there, jsdom's `:focus-visible` doesn't match
 * if an earlier spec file has removed its focused element.
 */
function tabTo(day: HTMLElement): void {
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab' }));
  day.focus();
}

it('shows the current text, and opens again each time', async () => {
  const { day, hours } = await showDays();
  const moveTo = (target: Element) =>
    target.dispatchEvent(new MouseEvent('mousemove', { bubbles: true, clientX: 50, clientY: 50 }));

  moveTo(day);
  await waitFor(() => expect(shown()).toBe('09:00 - 18:00'));
  hours.set('07:00 - 15:00');
  await waitFor(() => expect(shown()).toBe('07:00 - 15:00'));

  moveTo(document.body);
  await waitFor(() => expect(shown()).toBeUndefined());
  moveTo(day);
  await waitFor(() => expect(shown()).toBe('07:00 - 15:00'));
});

it('closes when the user scrolls, but not when the browser scrolls to the focused day', async () => {
  const { day } = await showDays();
  const scroll = () => document.body.dispatchEvent(new Event('scroll'));
  day.dispatchEvent(new MouseEvent('mousemove', { bubbles: true }));
  await waitFor(() => expect(shown()).toBe('09:00 - 18:00'));
  scroll();
  await waitFor(() => expect(shown()).toBeUndefined());

  tabTo(day);
  scroll();
  await waitFor(() => expect(shown()).toBe('09:00 - 18:00'));
});

it('opens on the focused day when its hours arrive', async () => {
  const { day, hours } = await showDays();
  hours.set(null);
  await settle();
  tabTo(day);
  hours.set('07:00 - 15:00');
  await waitFor(() => expect(shown()).toBe('07:00 - 15:00'));
});
