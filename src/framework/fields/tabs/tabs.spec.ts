import { Component, signal, viewChild, type TemplateRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { GuidedTour } from '@core/tour/tour-step';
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

it('tabs count only the shown ones, and new entries rebuild the content at the same tab', async () => {
  setUpClient();
  const { componentInstance: host, nativeElement: element } = TestBed.createComponent(Host);
  await settle();
  host.build();
  await settle();
  TestBed.inject(GuidedTour).send('c', 'next');
  await settle();
  expect(host.index()).toBe(1);
  const content = element.querySelector('input');

  host.build();
  await settle();
  expect(element.querySelector('[aria-selected=true]').textContent.trim()).toBe('c');
  expect(element.querySelectorAll('input')).toHaveLength(1);
  expect(element.querySelector('input')).not.toBe(content);
});
