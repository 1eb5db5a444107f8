import { Component, signal } from '@angular/core';
import { httpError, setUpClient, shownMessage } from '@testing/test-client';
import { openScreen } from '@testing/test-views';
import { waitFor } from '@testing/wait-for';
import { ServerPicture } from './server-picture';

@Component({
  imports: [ServerPicture],
  template: `<img alt="" serverPicture="http://hr/receipt" (error)="failed.set(true)" />`,
})
class Host {
  readonly failed = signal(false);
}

it.each([
  [new Blob(['x'], { type: 'image/png' }), 'data:image/png;base64,eA==', false],
  [new Blob([''], { type: 'image/png' }), 'data:image/png;base64,', true],
  [httpError(500), '', true],
])('is requested with the session, and fails silently (%#)', async (reply, src, failed) => {
  const { server } = setUpClient({ api: '' });
  localStorage['jwt'] = 't1';
  server.on('receipt', reply);
  const { fixture, screen } = await openScreen(Host);
  const image = fixture.nativeElement.querySelector('img');
  await waitFor(() => expect(image.src).toBe(src));
  // A browser notices that a file is no picture, but jsdom doesn't.
  if (src && failed) image.dispatchEvent(new Event('error'));
  await waitFor(() => expect(screen.failed()).toBe(failed));
  expect(server.requests[0].headers.get('Authorization')).toBe('t1');
  const again = await openScreen(Host);
  await waitFor(() => expect(again.fixture.nativeElement.querySelector('img').src).toBe(src));
  expect(server.requests).toHaveLength(failed ? 2 : 1);
  expect(await shownMessage()).toBe('');
});
