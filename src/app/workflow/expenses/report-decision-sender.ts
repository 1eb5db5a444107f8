import { inject } from '@angular/core';
import { ExpensesService } from '@app/expenses/expenses-service';
import { ownTexts } from '@core/config/own-texts';
import { injectTellSave, toSaveResult } from '@core/http/save-result';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { UserSession } from '@core/user-session';
import { fieldOf } from '@framework/values/field-of';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { Decisions, isTaken, reasonIn, SUBMISSION_FAILED, type Decision } from '../decisions';

/** The server's reply if no line is left: it has then rejected the whole report. */
const HEADER_REJECTED = 'HEADER_REJECTED';

interface Report {
  id: string;
  rejectedLines: string[];
}

/**
 * Sends a decision on an expense report: first its rejected lines, then the action. Needs an
 * injection context.
 */
export class ReportDecisionSender {
  readonly #expenses = inject(ExpensesService);
  readonly #workflow = inject(WorkflowService);
  readonly #decisions = inject(Decisions);
  readonly #userSession = inject(UserSession);
  readonly #bar = inject(MessageBar);
  readonly #tell = injectTellSave();
  readonly #failedText = ownTexts(SUBMISSION_FAILED);
  readonly #reportRejectedText = ownTexts({
    pt: 'O relatório foi rejeitado, porque todas as linhas estavam rejeitadas.',
    en: 'The report was rejected because all its lines were rejected.',
  });
  readonly #doneText = ownTexts({ pt: 'Submetido com sucesso', en: 'Submitted successfully' });

  /**
   * Resolves to false if the lines could not be rejected: the approver then stays on the report's
   * page.
   */
  send(decision: Decision, report: Report, comment: string): Promise<boolean> {
    return this.#decisions.hold([decision.activity], async () => {
      const next = report.rejectedLines.length ? await this.#rejectLines(report, comment) : 'act';
      if (next === 'stay') return false;
      if (next === 'act') await this.#act(decision, comment);
      else this.#decisions.done([decision]);
      void this.#workflow.actualizaNumActivities();
      return true;
    });
  }

  tellFailed(reason = ''): void {
    this.#tell({ status: -1, text: `${this.#failedText()}\n${reason}`.trim() });
  }

  async #rejectLines({ id, rejectedLines }: Report, comment: string) {
    const reply = await this.#expenses.rejectLines(id, comment, rejectedLines);
    const [first] = reply.message;
    if ([first, fieldOf(first, 'text')].includes(HEADER_REJECTED)) {
      this.#tell({ status: 0, text: this.#reportRejectedText() });
      return 'leave';
    }
    this.#tell(toSaveResult(reply));
    return reply.status === 1 ? 'act' : 'stay';
  }

  async #act(decision: Decision, comment: string): Promise<void> {
    const { activity, action } = decision;
    const hasApproverGone = this.#userSession.watch();
    const tellTaken = this.#bar.laterSuccess();
    const reply = await this.#workflow
      .setWfInsActivitiesActions([action.id], [activity.id], comment)
      .catch(() => undefined);
    if (hasApproverGone()) return;
    if (isTaken(reply)) {
      this.#decisions.done([decision]);
      return tellTaken(this.#doneText(), LONG_MESSAGE_MS);
    }
    // This message replaces the one with the server's reason, so it repeats the reason.
    this.tellFailed(reasonIn(reply));
  }
}
