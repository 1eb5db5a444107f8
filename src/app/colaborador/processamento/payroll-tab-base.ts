import { Directive, inject } from '@angular/core';
import { valueAt } from '@framework/pipes/value-at';
import { operationOf } from '@framework/screens/bases/call-service';
import { differsFromOld, EMPTY_OLD_VALUE } from '@framework/values/old-value';
import { EmployeeRecordTabBase } from '../bases/employee-record-tab-base';
import { PayrollRecord } from './payroll-record';
import { PayrollRecordService } from './payroll-record-service';

/**
 * Tax status and payment share one record and one pending change. Each tab marks only changes to
 * its own fields.
 */
@Directive()
export abstract class PayrollTabBase extends EmployeeRecordTabBase<PayrollRecord> {
  override service = inject(PayrollRecordService);
  override prtFunc = operationOf(this.service, 'getPrtCadastroVencimento');
  override getFunc = operationOf(this.service, 'getCadastroVencimento');

  /** The keys of fields with a domain value, which are compared by their `meaning`. */
  protected abstract readonly choices: readonly string[];

  constructor() {
    super();
    this.oldContent.set(new PayrollRecord());
  }

  /** Whether the pending change touches a field of this tab's form. */
  checkOldContent(): boolean {
    return Object.keys(this.viewConfig()?.edit ?? {}).some((key) =>
      this.showOld(this.choices.includes(key) ? `${key}.meaning` : key),
    );
  }

  getValue(path: string): unknown {
    return valueAt(path, this.contentEdit());
  }

  getOld(path: string): unknown {
    return valueAt(path, this.oldContent()) || EMPTY_OLD_VALUE;
  }

  showOld(path: string): boolean {
    return !!this.oldContent()?.cadNre && differsFromOld(this.getValue(path), this.getOld(path));
  }
}
