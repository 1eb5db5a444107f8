import { inject, provideAppInitializer } from '@angular/core';
import { setUpOnce } from '../set-up-once';
import { AuthService } from './auth-service';

export class KelNgAuthModule {
  /** The first route guard waits until a token of the wrong kind is gone. */
  static forRoot() {
    return setUpOnce('KelNgAuthModule', [
      provideAppInitializer(() => inject(AuthService).tokensCleaned),
    ]);
  }
}
