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
  readonly hours = signal('09:00 - 18:00');
}

it('tells what a day holds now, and comes back each time', async () => {
  const fixture = TestBed.createComponent(Days);
  const [page, day] = [document.body, fixture.nativeElement.querySelector('button')];
  const shown = () => page.querySelector('.mat-mdc-tooltip-show')?.textContent.trim();
  const enter = () => day.dispatchEvent(new MouseEvent('mouseover', { bubbles: true }));
  await settle();

  enter();
  await waitFor(() => expect(shown()).toBe('09:00 - 18:00'));
  fixture.componentInstance.hours.set('07:00 - 15:00');
  await waitFor(() => expect(shown()).toBe('07:00 - 15:00'));

  page.querySelector('mat-tooltip-component')?.dispatchEvent(new MouseEvent('mouseleave'));
  await waitFor(() => expect(shown()).toBeUndefined());
  enter();
  await waitFor(() => expect(shown()).toBe('07:00 - 15:00'));
});
