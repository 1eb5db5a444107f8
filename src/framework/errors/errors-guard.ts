import { Injectable } from '@angular/core';
import { injectRightCheck } from '@framework/frame/right-check';

/** Lets only those see the stored error reports who hold the right to. */
@Injectable({ providedIn: 'root' })
export class ErrorsGuard {
  readonly canActivate = injectRightCheck('FW_UI_ERRORS_ACCESS');
}
