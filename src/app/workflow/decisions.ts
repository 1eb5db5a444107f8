import { inject, Injectable } from '@angular/core';
import { holdSessionWhile } from '@core/auth/session-hold';
import { ownTexts } from '@core/config/own-texts';
import { MessageBar } from '@core/message-bar/message-bar';
import { signalPerPerson, Visit } from '@core/visit';
import type { ViewConfig } from '@framework/view-config/view-config';
import { outcomeOf } from '@shell/workflow/action-outcome';
import { ActionQuestion } from '@shell/workflow/submission/action-question';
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

const keyOf = ({ activity, action }: Decision) => `${activity.id}/${action.id}`;

/** Asks for and sends decisions, and knows which wait for their reply: also after their screen was left and opened again. */
@Injectable()
export class Decisions {
  readonly #workflow = inject(WorkflowService);
  readonly #question = inject(ActionQuestion);
  readonly #bar = inject(MessageBar);
  readonly #visit = inject(Visit);
  readonly #failedText = ownTexts(SUBMISSION_FAILED);
  readonly #underWay = signalPerPerson<readonly ReadonlySet<string>[]>(() => []);

  constructor() {
    holdSessionWhile(() => this.#underWay().length > 0);
  }

  /** Gives the approver's comment, or nothing when it was not confirmed. */
  ask(decisions: Decision[], viewConfig: ViewConfig): Promise<string | undefined> {
    const data = { viewConfig, action: decisions[0].action.label, nregistos: decisions.length };
    return this.#question.ask(data, decisions.map(keyOf));
  }

  /** The server has taken them. */
  done(decisions: Decision[]): void {
    this.#question.taken(decisions.map(keyOf));
  }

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
    if (isTaken(reply)) {
      this.done(decisions);
      return true;
    }
    // The reply was dropped: the decision may well have been taken, and is not the next user's.
    if (hasApproverGone()) return false;
    // A text is a failed call's, which has been told in the server's own words.
    const isTold = !!reply && typeof reply === 'string';
    if (!isTold) this.#bar.show({ message: this.#failedText(), status: 0 });
    return false;
  }
}
