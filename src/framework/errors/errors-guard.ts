import { Injectable } from '@angular/core';
import { injectRightCheck } from '@framework/frame/right-check';

/** Opens the list of error reports only for users who have the right to see it. */
@Injectable({ providedIn: 'root' })
export class ErrorsGuard {
  readonly canActivate = injectRightCheck('FW_UI_ERRORS_ACCESS');
}
