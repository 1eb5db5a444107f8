import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { ExpensesService } from '@app/expenses/expenses-service';
import { HttpApiService } from '@core/http/http-api-service';
import { Writes } from '@core/http/writes';
import type { ServerRow } from '@core/http/read-reply';
import { KelNgUiCardresume } from '@framework/fields/resume-card/resume-card';
import { ViewField } from '@framework/fields/view-field/view-field';
import { injectDownload } from '@framework/files/inject-download';
import { RecordCard } from '@framework/records/record-card';
import { RecordCards } from '@framework/records/record-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { asText } from '@framework/values/texts';
import type { WorkflowAction } from '@shell/workflow/workflow-records';
import { DetailState } from '../approval/detail-state';
import { WorkflowDetailBase } from '../approval/workflow-detail-base';
import { approvalAmount } from '../cards/approval-amount';
import { ExpenseCard } from '../cards/expense-cards';
import { MODELS_ADDRESS } from '../workflow-places';
import { ReportDecisionSender } from './report-decision-sender';

/** If `selected`, the line is rejected when the approver next decides on the report. */
export type ReportLine = ServerRow & { selected: boolean };

/** The view key of each amount's title, and the report's field with the amount. */
const TOTALS = [
  { key: 'labelDespesas', field: 'EXP_VALUE_EURO' },
  { key: 'labelDespesasRejeitadas', field: 'REJ_EXP_VALUE_EURO' },
  { key: 'labelDevolucoes', field: 'REF_VALUE_EURO' },
  { key: 'labelDevolucoesRejeitadas', field: 'REJ_REF_VALUE_EURO' },
];

/**
 * The page of an expense report. Unlike the other pages it also sends the decision, since the
 * rejected lines must be sent first.
 */
@Component({
  selector: 'detalhe-despesas-mobile',
  imports: [DetailState, ExpenseCard, KelNgUiCardresume, RecordCard, RecordCards, ViewField],
  templateUrl: './report-page.html',
  styleUrl: './report-page.scss',
})
export class ExpenseReportApprovalDetail extends WorkflowDetailBase<ServerRow, ReportLine[]> {
  readonly #router = inject(Router);
  readonly #writes = inject(Writes);
  readonly #server = inject(HttpApiService).getHttpServer();
  readonly #download = injectDownload();
  readonly #decisionSender = new ReportDecisionSender();

  override service = inject(ExpensesService);
  override prtFunc = operationOf(this.service, 'getHeaderByKey');
  override getFunc = operationOf(this.service, 'getLinesByKey');
  override paramField = 'ID';

  protected readonly totals = TOTALS;

  constructor() {
    super();
    this.viewName.set('FenwafluxosDeTrabalhoMain_DetalheDespesasfluxosDeTrabalho');
    this.workflowService.rejectLinesSubject
      .pipe(takeUntilDestroyed())
      .subscribe((action) => void this.rejectLinesAndSubmit(action));
  }

  override getView(headerId: unknown): Promise<void> | void {
    const header = this.contentPrt() ?? {};
    for (const { field } of TOTALS) header[field] = approvalAmount(header[field]);
    return super.getView(headerId);
  }

  async rejectLinesAndSubmit(action: WorkflowAction): Promise<void> {
    const [activity, viewConfig] = [this.actividade, this.viewConfig()];
    // Until the lines are loaded, the decision would accept them all.
    if (!this.loaded() || !activity || !viewConfig) return this.#decisionSender.tellFailed();

    const decision = { activity, action };
    const comment = await this.unlessOvertaken(this.decisions.ask([decision], viewConfig));
    if (comment === undefined) return;
    const report = {
      id: asText(this.contentPrt()?.['ID']),
      rejectedLines: (this.contentNormal() ?? [])
        .filter(({ selected }) => selected)
        .map((line) => asText(line['ID'])),
    };
    const leaveIfOpen = this.ifStillCurrent(
      () => void this.#router.navigateByUrl(MODELS_ADDRESS, { replaceUrl: true }),
    );
    const readIfOpen = this.ifStillCurrent(() => void this.start());
    const mayHaveChanged = this.#writes.watch();
    if (await this.#decisionSender.send(decision, report, comment)) leaveIfOpen();
    else if (mayHaveChanged()) readIfOpen();
  }

  download(line: ReportLine): void {
    const address = this.#server + asText(line['LINE_DOC_LINK']);
    void this.#download(address, { filename: asText(line['TYPE'] || line['ID']) });
  }

  // Public API: organisations' own screens use these.

  changeSelected(line: ReportLine): void {
    line.selected = !line.selected;
  }

  showDownload(line: ReportLine): boolean {
    return parseFloat(asText(line['LINE_DOC_LENGTH'])) > 0;
  }
}
