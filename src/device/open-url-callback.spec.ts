import { TestBed } from '@angular/core/testing';
import { OpenUrlCallback } from './open-url-callback';

// Like Android and iOS, passes the URL that started the app to the first listener.
vi.mock('@capacitor/app', () => ({
  App: { addListener: (_: string, hear: (event: object) => void) => hear({ url: 'app://in?s=1' }) },
}));

it('passes on the URL that started the app, even if the callback is set late', async () => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'ios' });
  const openUrl = TestBed.inject(OpenUrlCallback);
  await vi.dynamicImportSettled();
  const url = await new Promise((resolve) => (openUrl.callback = resolve));
  expect(url).toBe('app://in?s=1');
  vi.unstubAllGlobals();
});
