import { Component } from '@angular/core';
import type { AuthUser } from '../auth-user';
import { KelNgAuthSuperDialog, PICKER_DIALOG_PARTS } from './super-user-dialog';

@Component({
  selector: 'kel-kel-ng-auth-assessoria-dialog',
  imports: [PICKER_DIALOG_PARTS],
  templateUrl: './picker-dialog.html',
})
export class KelKelNgAuthAssessoriaDialog extends KelNgAuthSuperDialog {
  override readonly kind = 'assessoria';

  override optionAspect(user?: AuthUser): string | undefined {
    return user?.loginName;
  }

  override displayAspect(user?: AuthUser): string | undefined {
    return user?.loginName;
  }
}
