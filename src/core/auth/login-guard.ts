import { inject, Injectable } from '@angular/core';
import { Router, type CanActivate } from '@angular/router';
import { catchError, map, of, type Observable } from 'rxjs';
import { ConfigService } from '../config/config-service';
import { AuthService } from './auth-service';

/** Shows the sign-in screens only to someone who has a server and no session. */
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
        // Left in the history, the refused address would bounce the back button.
        if (isSignedIn) void this.#router.navigateByUrl(first, { replaceUrl: true });
        return !isSignedIn;
      }),
      catchError(() => of(true)),
    );
  }
}
