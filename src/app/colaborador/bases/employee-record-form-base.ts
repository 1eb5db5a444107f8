import { Directive } from '@angular/core';
import { requireDescription } from '@framework/records/require-description';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { isLocked } from '@framework/view-config/switched-fields';

/** The form of a record tab: it proposes a change, with a described document as proof. */
@Directive()
export abstract class EmployeeRecordFormBase<T extends object> extends EditFormBase<T> {
  /** The form reads the `edit` map also for a record without an id. */
  override isEditMode(): boolean {
    return true;
  }

  /** Without the attach button nobody can attach a document, and none is asked for. */
  override unchecked(): readonly string[] {
    return this.isEditable('attachBtn') ? [] : ['upload'];
  }

  /**
   * Gives a locked field's value in the record in force. The form is opened on the change that
   * waits for approval, but when the user goes back to an answer of the record in force, this value
   * belongs to it.
   */
  protected inForce(key: keyof T & string, hasAnswer: (record: T) => boolean): () => unknown {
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
