import { Directive, signal } from '@angular/core';
import { EmployeeRecordListTabBase } from '../bases/employee-record-list-tab-base';

/** A list of documents. Organisations' own screens can hide its cards. */
@Directive()
export abstract class DocumentListTabBase<T extends object> extends EmployeeRecordListTabBase<T> {
  readonly isCard = signal(true);

  // Public API: organisations' own screens use these.

  changeWfViewMode(isCard: boolean): void {
    this.isCard.set(isCard);
    if (isCard) void this.get(this.getParam);
  }
}
