import { DestroyRef, Directive, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ownTexts } from '@core/config/own-texts';
import { isRecord } from '@core/is-record';
import { sameEmployee } from '@framework/values/employee-number';
import { fieldOf } from '@framework/values/field-of';
import { PageBase } from '@framework/screens/bases/page-base';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { LONG_MESSAGE_MS } from '@core/message-bar/message-bar';
import { INCONSISTENT_DATA } from './inconsistent-data';
import { standsAlone } from './stands-alone';

/** A tab with one of an employee's records, or with the pending change to it. */
@Directive()
export abstract class EmployeeRecordTabBase<T = unknown> extends PageBase<T> implements OnInit {
  protected readonly colabService = inject(KelColaboradorService);
  readonly #inconsistentText = ownTexts(INCONSISTENT_DATA);
  readonly #endFormerWfProc = this.colabService.endFormerWfProc();
  readonly #lifetime = inject(DestroyRef);

  readonly #standsAlone = standsAlone(this);
  /** Empty when nobody is selected. */
  colaboradorSelected = this.colabService.getCurrentSelectedColaborador();
  override getParam = '';
  override oldContentFieldName = 'cadNre';

  override ngOnInit(): void {
    if (this.#standsAlone) this.#followPicker();
    super.ngOnInit();
  }

  override childInit(): void {
    this.setgetParam();
  }

  override setgetParam(): void {
    this.getParam = this.colaboradorSelected || this.kelFwAuthService.getAuthUser().userCode;
  }

  /**
   * Requests the view, the pending change and the record at the same time, so that the tab opens
   * fast. Later reads fetch first the change and then the record: a change that is approved in
   * between would otherwise be in neither.
   */
  override loadviewConfig(): Promise<void> {
    this.sendReadsNow(this.getParam);
    return super.loadviewConfig();
  }

  override childConfigView(): void {
    this.paramNames = ['pv_cad_nre'];
    this.paramValues = [this.colaboradorSelected];
  }

  /** Only a tab in a container sets its breadcrumb: for a page, the menu does. */
  override setDefinicoes(): void {
    if (!this.#standsAlone) super.setDefinicoes();
  }

  override showError(): void {
    this.snackBarNotify.show({ message: this.errorText(), status: 0 }, LONG_MESSAGE_MS);
  }

  /** Adds the employee number that a new employee's empty record lacks: a save needs it. */
  protected override async read(operation: string, employee: unknown): Promise<T> {
    const record = await super.read(operation, employee);
    if (operation === this.getFunc && isRecord(record) && record['cadNre'] === '') {
      Object.assign(record, { cadNre: String(employee) });
    }
    return record;
  }

  protected override defaultErrorText(): string {
    const section = this.kelTabManagerService.getActiveTabLabel() || this.labelText('N1');
    return this.#inconsistentText()(this.colaboradorSelected, section);
  }

  #followPicker(): void {
    this.#endFormerWfProc();
    this.colaboradorSelected = this.colabService.getCurrentSelectedColaborador();
    this.colabService.showColabAutocompleteVisble();
    this.colabService
      .getSelectedColaborador()
      .pipe(takeUntilDestroyed(this.#lifetime))
      .subscribe((employee = '') => {
        if (sameEmployee(this.colabService.getSelectedOrOwn(), this.getParam)) return;
        this.colaboradorSelected = employee;
        this.loaded.set(false);
        this.viewMode.set('V');
        this.contentEdit.set(undefined);
        this.oldContent.set(undefined);
        void this.start();
      });
  }

  // Public API: organisations' own screens use these.

  /** Whether read mode shows a change that waits for approval. */
  override temAlteracoes(): boolean {
    return this.viewMode() === 'V' && !!fieldOf(this.oldContent(), 'cadNre');
  }

  isMe(code: number | string): boolean {
    return sameEmployee(code, this.kelFwAuthService.getAuthUser().userCode);
  }
}
