import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { injectDialog } from '@core/inject-dialog';
import { MessageBar } from '@core/message-bar/message-bar';
import { signalPerPerson, Visit } from '@core/visit';
import { outcomeOf } from '@shell/workflow/action-outcome';
import {
  SubmissionDialogComponent,
  type SubmissionDialogData,
  type SubmissionResult,
} from '@shell/workflow/submission/submission-dialog';
import type {
  WorkflowAction,
  WorkflowActionReply,
  WorkflowActivity,
} from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';

export const SUBMISSION_FAILED = { pt: 'Erro na submissão', en: 'The submission failed' };

export interface Decision {
  activity: WorkflowActivity;
  action: WorkflowAction;
}

export const isQueued = (activity: WorkflowActivity) => activity.has_activity_queue === 'Y';

export const isTaken = (reply?: WorkflowActionReply) => outcomeOf(reply).isTaken;

/** None on an activity that sits in a queue. */
export function offeredActions(activity: WorkflowActivity): WorkflowAction[] {
  return isQueued(activity) ? [] : activity.actions;
}

/** Gives the question before an action. Its answer is the comment, or nothing when it was not confirmed. */
export function injectConfirmAction(): (data: SubmissionDialogData) => Promise<string | undefined> {
  const dialogs = injectDialog();
  return async (data) => {
    const dialog = dialogs.open<unknown, SubmissionResult>(SubmissionDialogComponent, { data });
    const answer = await firstValueFrom(dialog.afterClosed());
    return answer?.status === 1 ? answer.observacoes : undefined;
  };
}

/** Sends decisions, and knows which wait for their reply: also after their screen was left and opened again. */
@Injectable()
export class Decisions {
  readonly #workflow = inject(WorkflowService);
  readonly #bar = inject(MessageBar);
  readonly #visit = inject(Visit);
  readonly #failedText = ownTexts(SUBMISSION_FAILED);
  readonly #underWay = signalPerPerson<readonly ReadonlySet<string>[]>(() => []);

  isUnderWay({ id }: WorkflowActivity): boolean {
    return this.#underWay().some((ids) => ids.has(String(id)));
  }

  /** No floating button offers an action on these activities until `work` has ended. */
  async hold<R>(activities: WorkflowActivity[], work: () => Promise<R>): Promise<R> {
    const ids = new Set(activities.map(({ id }) => String(id)));
    this.#underWay.update((all) => [...all, ids]);
    try {
      return await work();
    } finally {
      this.#underWay.update((all) => all.filter((held) => held !== ids));
    }
  }

  /** Whether the server has taken them. Where it has not, the user has been told. */
  async send(decisions: Decision[], comment: string): Promise<boolean> {
    const activities = decisions.map(({ activity }) => activity);
    const hasApproverGone = this.#visit.watch();
    const reply = await this.hold(activities, () =>
      this.#workflow
        .setWfInsActivitiesActions(
          decisions.map(({ action }) => action.id),
          activities.map(({ id }) => id),
          comment,
        )
        .catch(() => undefined),
    );
    if (isTaken(reply)) return true;
    // The reply was dropped: the decision may well have been taken, and is not the next user's.
    if (hasApproverGone()) return false;
    // A text is a failed call's, which has been told in the server's own words.
    const isTold = !!reply && typeof reply === 'string';
    if (!isTold) this.#bar.show({ message: this.#failedText(), status: 0 });
    return false;
  }
}
