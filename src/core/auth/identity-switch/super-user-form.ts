import { Component, computed } from '@angular/core';
import { PICKER_FORM_PARTS, PickerForm } from './picker-form';

// Public API: organisations' own screens use these.

@Component({
  selector: 'kel-ng-auth-super-form',
  imports: [PICKER_FORM_PARTS],
  templateUrl: './picker-form.html',
})
export class KelNgAuthSuperForm extends PickerForm {
  protected readonly leaveId = 'auth-super-unsuper';
  protected readonly canLeave = computed(() => !!Number(this.auth.getAuthUserVal('superId')));
  protected readonly leave = () => this.unSuper();

  unSuper(): void {
    this.goHomeAfter(this.auth.superUser(this.auth.getAuthUser()));
  }
}
