import { Directive } from '@angular/core';
import { WorkflowDetailBase } from './workflow-detail-base';

/** A page about a request that changes no existing record: it reads only the pending one. */
@Directive()
export abstract class PendingOnlyPage<Pending> extends WorkflowDetailBase<Pending, never> {
  override getView(): Promise<void> | void {
    return this.afterGet();
  }
}
