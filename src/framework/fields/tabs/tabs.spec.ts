import { Component, signal, viewChild, type TemplateRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { GuidedTour } from '@core/tour/tour-step';
import { UnsavedForms } from '@core/unsaved-forms';
import { settle, setUpClient } from '@testing/test-client';
import { KelNgUiTabs, type TabEntryList } from './tabs';

@Component({
  imports: [KelNgUiTabs],
  template: `
    <kel-ng-ui-tabs [tabs]="tabs()" [(selectedIndex)]="index" />
    <ng-template #content><input /></ng-template>
  `,
})
class Host {
  readonly content = viewChild.required<TemplateRef<unknown>>('content');
  readonly tabs = signal<TabEntryList>([]);
  readonly index = signal(0);

  build() {
    const template = this.content();
    this.tabs.set(
      ['a', 'b', 'c'].map((name) => ({ name, label: name, template, visible: name !== 'a' })),
    );
  }
}

async function openTabs() {
  const { componentInstance: host, nativeElement: element } = TestBed.createComponent(Host);
  await settle();
  host.build();
  await settle();
  return { host, element: element as HTMLElement };
}

it('tabs count only the shown ones, and new entries rebuild the content at the same tab', async () => {
  setUpClient();
  const { host, element } = await openTabs();
  TestBed.inject(GuidedTour).send('c', 'next');
  await settle();
  expect(host.index()).toBe(1);
  const content = element.querySelector('input');

  host.build();
  await settle();
  expect(element.querySelector('[aria-selected=true]')?.textContent.trim()).toBe('c');
  expect(element.querySelectorAll('input')).toHaveLength(1);
  expect(element.querySelector('input')).not.toBe(content);
});

it('a second tab pressed right after the first one is drawn stays chosen', async () => {
  setUpClient();
  const { host, element } = await openTabs();
  const labels = element.querySelectorAll<HTMLElement>('[role=tab]');
  labels[1].click();
  TestBed.tick();
  await Promise.resolve();
  labels[0].click();
  await settle();
  expect(host.index()).toBe(0);
});

it.each([
  ['click', false, 0],
  ['click', true, 1],
  ['Enter', false, 0],
  ['Enter', true, 1],
])(
  'an unsaved form and %s on another tab: the answer %s shows tab %i',
  async (way, mayLeave, tab) => {
    setUpClient();
    const forms = TestBed.inject(UnsavedForms);
    onTestFinished(forms.add({ isUnsaved: () => true }));
    forms.question = async () => mayLeave;
    const { host, element } = await openTabs();
    const label = element.querySelectorAll('[role=tab]')[1] as HTMLElement;
    if (way === 'click') label.click();
    else label.dispatchEvent(new KeyboardEvent('keydown', { key: way, bubbles: true }));
    await settle();
    expect(host.index()).toBe(tab);
  },
);
