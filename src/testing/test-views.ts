import type { Provider, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import type { ConfigValues } from '@core/config/config-values';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { ViewConfig } from '@framework/view-config/view-config';
import { provideViews } from '@framework/view-config/view-registry';
import { settle, setUpClient } from './test-client';

const shared = (label: string) => ({ label, visible: true, common: true });
const SHARED = {
  cancelBtn: shared('Cancelar'),
  confirmBtn: shared('Confirmar'),
  confirmTitle: shared('Sair?'),
  confirmMessage: shared('Perde tudo.'),
};

/** Sets up a client signed in as employee 1007, with `view` as the view "screen". */
export function setUpScreen(view: Partial<ViewConfig>, values: ConfigValues = {}) {
  return setUpViews({ screen: view }, [], values);
}

/**
 * Like `setUpScreen`, with several views by name, and an area's services as `providers`. This is
 * the phone app, where some cards have no menu; `{ mobile: false }` makes it the browser.
 */
export function setUpViews(
  views: Record<string, Partial<ViewConfig>>,
  providers: Provider[] = [],
  values: ConfigValues = {},
) {
  const files = { general: { view: SHARED, edit: SHARED, insert: SHARED }, ...views };
  const paths = Object.keys(files).map((name) => ({ viewName: name, path: `./pt/${name}.json` }));
  const client = setUpClient(values, [provideRouter([]), provideViews(paths), ...providers]);
  for (const [name, view] of Object.entries(files)) client.server.on(`${name}.json`, view);
  TestBed.inject(KelNgViewConfigService).setAppName('general');
  void TestBed.inject(AuthService).setAuthUser({ userId: 7, userCode: '1007' });
  return client;
}

/** Renders the component and waits until it has started. */
export async function openScreen<T>(type: Type<T>, inputs: Record<string, unknown> = {}) {
  const fixture = TestBed.createComponent(type);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await settle();
  await settle();
  return { fixture, screen: fixture.componentInstance };
}

/** A reply that arrives when the test calls `answer`. */
export function lateReply<T>() {
  let answer!: (reply: T) => void;
  const reply = new Promise<T>((resolve) => (answer = resolve));
  return { reply, answer };
}
