import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { withLinksInNewTab } from '@framework/values/links';
import { SanitizeHtml } from './sanitize-html';

@Component({
  imports: [SanitizeHtml],
  template: `<p [sanitizeHtml]="html"></p>`,
})
class Notice {
  readonly html = '<b onclick="steal()">Olá</b><script>steal()</script>';
}

it.each([
  ['<a href="https://a.pt/x">a</a>', '<a href="https://a.pt/x" target="_blank">a</a>'],
  ['<a href="www.a.pt">a</a>', '<a href="https://www.a.pt" target="_blank">a</a>'],
  ['<a href="#b">a</a><a href="mailto:a@a.pt">a</a>', undefined],
])('withLinksInNewTab opens only web links in a new tab: %s', (html, shown = html) => {
  expect(withLinksInNewTab(html)).toBe(shown);
});

it('sanitizeHtml keeps only harmless markup', async () => {
  const fixture = TestBed.createComponent(Notice);
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelector('p').innerHTML).toMatch(/^<b>Olá<\/b>$/);
});
