import { inject, provideAppInitializer } from '@angular/core';
import { setUpOnce } from '../set-up-once';
import { AuthService } from './auth-service';

export class KelNgAuthModule {
  /** Before the first route guard runs, removes a stored token that this build doesn't use. */
  static forRoot() {
    return setUpOnce('KelNgAuthModule', [
      provideAppInitializer(() => inject(AuthService).tokensCleaned),
    ]);
  }
}
