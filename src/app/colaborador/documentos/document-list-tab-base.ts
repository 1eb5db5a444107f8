import { Directive, signal } from '@angular/core';
import { EmployeeRecordListTabBase } from '../bases/employee-record-list-tab-base';

/** A list of documents, whose cards can give way to something else. */
@Directive()
export abstract class DocumentListTabBase<T extends object> extends EmployeeRecordListTabBase<T> {
  readonly isCard = signal(true);

  // For hosts: nothing here calls these.

  changeWfViewMode(isCard: boolean): void {
    this.isCard.set(isCard);
    if (isCard) void this.get(this.getParam);
  }
}
