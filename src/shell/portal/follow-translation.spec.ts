import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settle } from '@testing/test-client';
import { followTranslation } from './follow-translation';

@Component({ template: '<p>@if (choice()) {{{ choice() }}}</p>' })
class Choice {
  readonly choice = signal('Solteiro');
  constructor() {
    followTranslation();
  }
}

it.each<[string, (text: ChildNode, place: Element) => void]>([
  ['replaces', (text, place) => text.replaceWith(place)],
  ['comes before', (text, place) => (text.before(place), text.remove())],
])('a text follows its value, though a translation %s it', async (_, translate) => {
  const { componentInstance, nativeElement } = TestBed.createComponent(Choice);
  const shown = nativeElement.querySelector('p');
  await settle();
  for (const choice of ['Casado', 'Viúvo', '']) {
    const place = document.createElement('font');
    place.textContent = 'Translated';
    translate(shown.firstChild, place);
    await settle();
    componentInstance.choice.set(choice);
    await settle();
    expect(shown.textContent).toBe(choice);
  }
});
