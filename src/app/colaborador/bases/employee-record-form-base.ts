import { Directive } from '@angular/core';
import { requireDescription } from '@framework/records/require-description';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { isLocked } from '@framework/view-config/switched-fields';

/** The form of a record tab. It proposes a change, and can attach documents as proof. */
@Directive()
export abstract class EmployeeRecordFormBase<T extends object> extends EditFormBase<T> {
  /** Always true: the form uses the view's `edit` rules even for a record without an id. */
  override isEditMode(): boolean {
    return true;
  }

  /** Without the attach button the user can't attach a document, so none is required. */
  override unchecked(): readonly string[] {
    return this.isEditable('attachBtn') ? [] : ['upload'];
  }

  /**
   * For `followAnswer` and `startAnewWith`: reads a locked field's value from the current record.
   * The form opens with the pending change. If the user sets, for instance, the country back to the
   * current one, the locked postal code must change back too. `hasAnswer` tells whether the current
   * record has the chosen country.
   */
  protected currentValueOf(
    key: keyof T & string,
    hasAnswer: (record: T) => boolean,
  ): () => unknown {
    return () => {
      const [record, control] = [this.oldContent(), this.form().get(key)];
      return (record && control && isLocked(control) && hasAnswer(record) && record[key]) || '';
    };
  }

  override setInitialValueCheck(): void {
    super.setInitialValueCheck();
    requireDescription(this);
  }
}
