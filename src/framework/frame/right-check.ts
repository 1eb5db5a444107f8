import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { AuthzService, type FunctionalityAtom } from '@core/authz/authz-service';
import { ToolbarService } from './toolbar/toolbar-service';

/**
 * Returns a function for a route guard. It tells whether the user has the right `code`, and if not,
 * opens the no-access page. Call this in an injection context.
 */
export function injectRightCheck(code: FunctionalityAtom): () => Promise<boolean> {
  const authz = inject(AuthzService);
  const toolbar = inject(ToolbarService);
  const router = inject(Router);
  return async () => {
    // The profile contains only the rights that were requested before, such as the menu's.
    if (!Object.hasOwn(authz.getAuthzProfile(), code)) {
      await firstValueFrom(authz.loadAuthz({ parr_vld_name: code }));
    }
    if (authz.hasAccess(code)) return true;
    void router.navigate([`${toolbar.getAppInfo()?.mainRoute ?? ''}/noAccess`]);
    return false;
  };
}
