import { inject, Injectable } from '@angular/core';
import {
  Router,
  type ActivatedRouteSnapshot,
  type CanActivate,
  type RouterStateSnapshot,
} from '@angular/router';
import { catchError, mergeMap, of, type Observable } from 'rxjs';
import { ConfigService } from '../config/config-service';
import { injectAuthDialogs } from './auth-dialogs';
import { AuthService } from './auth-service';

@Injectable({ providedIn: 'root' })
export class AuthGuard implements CanActivate {
  readonly #auth = inject(AuthService);
  readonly #config = inject(ConfigService);
  readonly #router = inject(Router);
  readonly #dialogs = injectAuthDialogs();

  canActivate(
    _: ActivatedRouteSnapshot,
    { url }: RouterStateSnapshot,
  ): Observable<boolean> | false {
    if (!this.#config.getConfigValue('server') || this.#auth.held()) return false;
    return this.#auth.isAuthenticated().pipe(
      mergeMap(async (isSignedIn) => {
        if (!isSignedIn) await this.#askToSignIn(url);
        return isSignedIn;
      }),
      catchError(() => of(false)),
    );
  }

  async #askToSignIn(wanted: string): Promise<void> {
    const { memorizeLoginUrl, onLogoutUrl } = this.#auth.getAuthOptions();
    if (!memorizeLoginUrl) return void this.#router.navigateByUrl(onLogoutUrl);
    const dialog = await this.#dialogs.login();
    dialog?.afterClosed().subscribe((signedIn) => signedIn && this.#router.navigateByUrl(wanted));
  }
}
