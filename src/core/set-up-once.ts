import {
  inject,
  InjectionToken,
  makeEnvironmentProviders,
  provideEnvironmentInitializer,
  type EnvironmentProviders,
  type Provider,
} from '@angular/core';

const SET_UP = new InjectionToken<string[]>('modules set up');

/** The providers of a `forRoot()` that only the root may call. */
export function setUpOnce(
  name: string,
  providers: (Provider | EnvironmentProviders)[] = [],
): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: SET_UP, useValue: name, multi: true },
    provideEnvironmentInitializer(() => {
      if (inject(SET_UP, { skipSelf: true, optional: true })?.includes(name)) {
        throw new Error(`${name} is already loaded. Import it in the AppModule only`);
      }
    }),
    providers,
  ]);
}
