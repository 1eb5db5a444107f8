import {
  HttpBackend,
  HttpErrorResponse,
  HttpResponse,
  type HttpRequest,
} from '@angular/common/http';
import type { EnvironmentProviders, Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MATERIAL_ANIMATIONS } from '@angular/material/core';
import { defer } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import type { ClientEnvironment, ConfigValues } from '@core/config/config-values';
import { PAUSES_MS } from '@core/http/ask-again';
import { KelNgHttpModule } from '@core/http/http-module';

export const TEST_ENV: ClientEnvironment = {
  production: true,
  source: 'app',
  appName: 'Tarvelo',
  services: 'oracle',
};

const LOADED: ConfigValues = {
  env: TEST_ENV,
  server: 'http://hr/',
  api: 'http://hr/api/',
  client: 'acme',
  services: 'oracle',
  mobile: true,
  locale: 'pt',
};

// Material's harnesses click with a plain `MouseEvent`. Without this, `RepeatedPresses` would take
// their clicks for taps, all in the same place.
Object.defineProperty(MouseEvent.prototype, 'pointerType', { value: 'mouse', configurable: true });

export const ok = (...message: unknown[]) => ({ status: 1, message });
export const refused = (text = 'Recusado', status = 0) => ({ status, message: [text] });
/** 0 is a lost connection. */
export const httpError = (status: number) => new HttpErrorResponse({ status });

type Reply = ((request: HttpRequest<unknown>) => unknown) | object | string | null;

/** Replaces the network. A request without a matching reply gets a 404. */
export class FakeServer implements HttpBackend {
  readonly requests: HttpRequest<unknown>[] = [];
  readonly #replies: [string, Reply][] = [];

  /** Sets the reply for URLs containing `part`; the latest rule wins. A promise delays it. */
  on(part: string, reply: Reply): this {
    this.#replies.unshift([part, reply]);
    return this;
  }

  requestsTo(part: string): HttpRequest<unknown>[] {
    return this.requests.filter((request) => request.urlWithParams.includes(part));
  }

  handle(request: HttpRequest<unknown>) {
    return defer(async () => {
      this.requests.push(request);
      const rule = this.#replies.find(([part]) => request.urlWithParams.includes(part));
      const reply = rule ? rule[1] : httpError(404);
      const body = await (typeof reply === 'function' ? reply(request) : reply);
      // eslint-disable-next-line @typescript-eslint/only-throw-error -- Angular's HTTP failures are no Errors
      if (body instanceof HttpErrorResponse) throw body;
      // A copy, as the network would deliver one.
      return new HttpResponse({ body: body instanceof Blob ? body : structuredClone(body) });
    });
  }
}

/**
 * Sets up the real client with a fake server, configured as after a successful start-up. `values`
 * override that configuration.
 */
export function setUpClient(
  values: ConfigValues = {},
  providers: (Provider | EnvironmentProviders)[] = [],
) {
  localStorage.clear();
  sessionStorage.clear();
  const server = new FakeServer();
  TestBed.configureTestingModule({
    providers: [
      KelNgHttpModule.forRoot(),
      { provide: HttpBackend, useValue: server },
      // Retry lost reads at once, so that no test waits.
      { provide: PAUSES_MS, useValue: [0, 0] },
      { provide: MATERIAL_ANIMATIONS, useValue: { animationsDisabled: true } },
      providers,
    ],
  });
  const config = TestBed.inject(ConfigService);
  for (const [key, value] of Object.entries({ ...LOADED, ...values })) {
    config.setConfigValue(key, value);
  }
  return { server, config };
}

/**
 * Waits a few turns of the event loop, so that replies arrive and screens render. Needs real
 * timers.
 */
export async function settle(): Promise<void> {
  for (let turn = 0; turn < 8; turn++) await new Promise((resolve) => setTimeout(resolve));
}

export async function shownMessage(): Promise<string> {
  await settle();
  const bar = document.querySelector('kel-ng-http-snackbar');
  return [...(bar?.querySelectorAll('p') ?? [])].map((line) => line.textContent.trim()).join('\n');
}
