import { Component, computed } from '@angular/core';
import { PICKER_FORM_PARTS, PickerForm } from './picker-form';

// Public API: organisations' own screens use these.

@Component({
  selector: 'kel-kel-ng-auth-assessoria-form',
  imports: [PICKER_FORM_PARTS],
  templateUrl: './picker-form.html',
})
export class KelKelNgAuthAssessoriaForm extends PickerForm {
  override readonly kind = 'assessoria';
  protected readonly leaveId = 'auth-assessoria-exit';
  protected readonly canLeave = computed(() => !!Number(this.auth.getAuthUserVal('assessorId')));
  protected readonly leave = () => this.exit();

  exit(): void {
    this.goHomeAfter(this.auth.assessoriar(this.auth.getAuthUser(), true));
  }
}
