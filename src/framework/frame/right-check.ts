import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { AuthzService, type FunctionalityAtom } from '@core/authz/authz-service';
import { ToolbarService } from './toolbar/toolbar-service';

/**
 * What a guard of one functionality code does: it tells whether the user holds the code, and sends
 * those who don't to the no-access page. Call it in an injection context.
 */
export function injectRightCheck(code: FunctionalityAtom): () => Promise<boolean> {
  const authz = inject(AuthzService);
  const toolbar = inject(ToolbarService);
  const router = inject(Router);
  return async () => {
    // A loaded profile holds only the codes that someone has asked for, and no menu asks for these.
    if (!Object.hasOwn(authz.getAuthzProfile(), code)) {
      await firstValueFrom(authz.loadAuthz({ parr_vld_name: code }));
    }
    if (authz.hasAccess(code)) return true;
    void router.navigate([`${toolbar.getAppInfo()?.mainRoute ?? ''}/noAccess`]);
    return false;
  };
}
