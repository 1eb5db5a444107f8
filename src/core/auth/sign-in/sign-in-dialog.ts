import { Component, inject } from '@angular/core';
import { MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { KelNgAuthForm } from './sign-in-form';
import { SignInHeader } from './sign-in-header';

/** Closes with true after a sign-in. */
@Component({
  selector: 'kel-kel-ng-auth-login-dialog',
  imports: [KelNgAuthForm, MatDialogModule, SignInHeader],
  template: `
    <div mat-dialog-title><kel-sign-in-header /></div>
    <mat-dialog-content><kel-ng-auth-form [dialogRef]="dialogRef" /></mat-dialog-content>
  `,
  styles: `
    kel-sign-in-header {
      --logo-width: 90%;

      margin-bottom: 0;
    }
  `,
})
export class KelKelNgAuthLoginDialog {
  protected readonly dialogRef = inject(MatDialogRef);
}
