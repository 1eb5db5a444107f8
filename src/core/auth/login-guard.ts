import { inject, Injectable } from '@angular/core';
import { Router, type CanActivate } from '@angular/router';
import { catchError, map, of, type Observable } from 'rxjs';
import { ConfigService } from '../config/config-service';
import { AuthService } from './auth-service';

/** Shows the sign-in screens only if a server is configured and nobody is signed in. */
@Injectable({ providedIn: 'root' })
export class LoginGuard implements CanActivate {
  readonly #auth = inject(AuthService);
  readonly #config = inject(ConfigService);
  readonly #router = inject(Router);

  canActivate(): Observable<boolean> | false {
    if (!this.#config.getConfigValue('server')) {
      if (this.#config.isAppMobile()) void this.#router.navigateByUrl('config');
      return false;
    }
    return this.#auth.isAuthenticated().pipe(
      map((isSignedIn) => {
        const first = this.#auth.getAuthOptionsVal('onLoginUrl');
        // Replace the refused URL in the history: "back" would only lead here again.
        if (isSignedIn) void this.#router.navigateByUrl(first, { replaceUrl: true });
        return !isSignedIn;
      }),
      catchError(() => of(true)),
    );
  }
}
