import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SanitizeHtml } from './sanitize-html';

@Component({
  imports: [SanitizeHtml],
  template: `<p [sanitizeHtml]="html"></p>`,
})
class Notice {
  readonly html = '<b onclick="steal()">Olá</b><script>steal()</script>';
}

it('sanitizeHtml keeps harmless markup alone', async () => {
  const fixture = TestBed.createComponent(Notice);
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelector('p').innerHTML).toMatch(/^<b>Olá<\/b>$/);
});
