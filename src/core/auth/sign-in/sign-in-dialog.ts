import { Component, inject, ViewEncapsulation } from '@angular/core';
import { MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { AuthService } from '../auth-service';
import { KelNgAuthForm } from './sign-in-form';
import { SignInHeader } from './sign-in-header';

/** The sign-in form as a dialog. It closes with `true` after a sign-in. */
@Component({
  selector: 'kel-kel-ng-auth-login-dialog',
  imports: [KelNgAuthForm, MatDialogModule, SignInHeader],
  template: `
    <div mat-dialog-title><kel-sign-in-header /></div>
    <mat-dialog-content><kel-ng-auth-form [dialogRef]="dialogRef" /></mat-dialog-content>
  `,
  host: { '[class.veils]': 'auth.held() && auth.sessionHold?.isVeiled()' },
  // These styles also apply to the backdrop, which is outside this component.
  encapsulation: ViewEncapsulation.None,
  styles: `
    kel-kel-ng-auth-login-dialog kel-sign-in-header {
      --logo-width: 90%;

      margin-bottom: 0;
    }

    .cdk-overlay-backdrop:has(+ * kel-kel-ng-auth-login-dialog.veils) {
      background: var(--mat-sys-surface-container-highest);
    }

    /* Also hides the page behind from the keyboard, screen readers, copying and printing. */
    :is(app-root, .cdk-overlay-container > *):has(~ * kel-kel-ng-auth-login-dialog.veils) * {
      visibility: hidden !important;
    }
  `,
})
export class KelKelNgAuthLoginDialog {
  protected readonly auth = inject(AuthService);
  protected readonly dialogRef = inject(MatDialogRef);
}
