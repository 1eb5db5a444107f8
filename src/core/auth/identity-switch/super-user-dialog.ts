import { Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TourStep } from '../../tour/tour-step';
import { KelNgAuthSuperBase } from './identity-switch-base';
import { UserPickerField } from './user-picker-field';

export const PICKER_DIALOG_PARTS = [
  MatButton,
  MatDialogModule,
  ReactiveFormsModule,
  TourStep,
  UserPickerField,
] as const;

/** The picker as a dialog. After it has closed with `true`, it switches the user. */
@Component({
  selector: 'kel-ng-auth-super-dialog',
  imports: [PICKER_DIALOG_PARTS],
  templateUrl: './picker-dialog.html',
})
export class KelNgAuthSuperDialog extends KelNgAuthSuperBase {
  protected readonly dialogRef = inject(MatDialogRef);

  protected override finishStart(): void {
    this.dialogRef.afterClosed().subscribe((confirmed) => {
      if (confirmed !== true) return;
      this.switchToSelected()?.subscribe(({ userId }) => {
        if (userId < 0) void this.router.navigateByUrl(this.auth.getAuthOptionsVal('onLogoutUrl'));
      });
    });
  }
}
