import type { ComponentType } from '@angular/cdk/portal';
import { Directive } from '@angular/core';
import { injectDialog } from '@core/inject-dialog';
import type { CardDialogData } from '@framework/screens/bases/card-dialog-base';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { EmployeeRecordTabBase } from './employee-record-tab-base';
import type { RecordList } from './record-list';
import { FAB_ADD } from '@framework/frame/fab/fab-service';

/** A tab that lists an employee's records. A pending change replaces the current record. */
@Directive()
export abstract class EmployeeRecordListTabBase<
  T extends object = object,
> extends EmployeeRecordTabBase<RecordList<T>> {
  protected readonly dialog = injectDialog();

  /** Whether the floating button opens `addDialog`. */
  showFab = false;
  addDialog?: ComponentType<unknown>;
  /** The fields by which a pending item is matched to the current item that it changes. */
  keyFieldPrt?: string;
  keyFieldNormal = 'id';
  /**
   * A second pair of fields to compare. If they differ, the list shows both the pending and the
   * current item.
   */
  changedFieldPrt?: string;
  changedFieldNormal?: string;

  override getPrt(param: unknown): Promise<void> {
    return this.reading(async () => {
      const pending = await this.read(this.prtFunc, param);
      const current = await this.read(this.getFunc, param);
      const shown = pending.lista.length ? this.#merge(pending, current.lista) : current;
      shown.criarFiltro();
      this.oldContent.set(current);
      this.contentEdit.set(shown);
    });
  }

  override configFab(): void {
    if (!this.showFab) return;
    this.KelFabService.take(this, { ...FAB_ADD, visible: 'isFabVisible', click: 'openAddDialog' });
  }

  isFabVisible(): boolean {
    return this.isVisible('fab');
  }

  /** Opens `addDialog` with a new record, or with `card` if the dialog sets `hasPreviousVal`. */
  openAddDialog(card?: T): void {
    if (!this.addDialog) return;
    const data: CardDialogData = {
      mode: 'ADD',
      card,
      colaborador: this.getParam,
      viewConfig: this.viewConfig(),
    };
    this.dialog
      .open(this.addDialog, { data })
      .afterClosed()
      .subscribe((saved) => saved && this.onRefresh(true));
  }

  onRefresh(flag: boolean | number): void {
    if (Number(flag) === 1) void this.get(this.getParam);
  }

  /** An item's key. A pending item has the same one as the current item that it replaces. */
  keyOf(item: T): string {
    return keyOf(item, this.keyFieldPrt) || keyOf(item, this.keyFieldNormal);
  }

  #merge(pending: RecordList<T>, current: T[]): RecordList<T> {
    const changes = (proposed: T, item: T) =>
      keyOf(proposed, this.keyFieldPrt) === keyOf(item, this.keyFieldNormal);
    const replaces = (proposed: T, item: T) =>
      changes(proposed, item) &&
      keyOf(proposed, this.changedFieldPrt) === keyOf(item, this.changedFieldNormal);

    for (const proposed of pending.lista) {
      // For a new record `old` is {}: its card is marked as pending, but its form shows no old
      // values.
      Object.assign(proposed, { old: current.findLast((item) => changes(proposed, item)) ?? {} });
    }
    const kept = current.filter((item) => !pending.lista.some((it) => replaces(it, item)));
    pending.lista.push(...kept);
    return pending;
  }
}

/** The key as text, since servers send the same one sometimes as 5 and sometimes as "5". */
function keyOf(item: object, field: string | undefined): string {
  return asText(fieldOf(item, field));
}
