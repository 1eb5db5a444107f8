import { Injectable } from '@angular/core';
import type { CanActivate } from '@angular/router';
import { injectRightCheck } from '@framework/frame/right-check';

/** Lets a route open only for those who administer the consents. */
@Injectable({ providedIn: 'root' })
export class RgpdAccessGuard implements CanActivate {
  readonly canActivate = injectRightCheck('FW_UI_RGPD_ACCESS');
}
