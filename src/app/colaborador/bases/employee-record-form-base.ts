import { Directive } from '@angular/core';
import { requireDescription } from '@framework/records/require-description';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';

/** The form of a record tab: it proposes a change, with a described document as proof. */
@Directive()
export abstract class EmployeeRecordFormBase<T extends object> extends EditFormBase<T> {
  /** The form reads the `edit` map also for a record without an id. */
  override isEditMode(): boolean {
    return true;
  }

  /** Without its button nobody can attach a document, and none is asked for. */
  override unchecked(): readonly string[] {
    return this.isEditable('attachBtn') ? [] : ['upload'];
  }

  override setInitialValueCheck(): void {
    super.setInitialValueCheck();
    requireDescription(this);
  }
}
