import { inject, Injectable } from '@angular/core';
import { holdSessionWhile } from '@core/auth/session-hold';
import { ownTexts } from '@core/config/own-texts';
import { PARTLY_DONE, portionsOf } from '@core/http/portions';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { keptPerPerson, signalPerPerson, Visit } from '@core/visit';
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
  readonly #partlyTaken = ownTexts(PARTLY_DONE);
  readonly #underWay = signalPerPerson<readonly ReadonlySet<string>[]>(() => []);
  /** The ids of the requests that the approver has marked, until they are decided. */
  readonly #marked = keptPerPerson(() => new Set<string>());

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
    for (const { activity } of decisions) this.#marked().delete(String(activity.id));
  }

  /** For the next time that the server lists these activities. */
  keepMarks(activities: readonly WorkflowActivity[]): void {
    for (const { id, selected } of activities) {
      if (selected) this.#marked().add(String(id));
      else this.#marked().delete(String(id));
    }
  }

  isMarked({ id }: WorkflowActivity): boolean {
    return this.#marked().has(String(id));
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

  /** How many the server has taken, from the first on. Unless it is all, the user has been told. */
  async send(decisions: Decision[], comment: string): Promise<number> {
    const hasApproverGone = this.#visit.watch();
    const queryOf = ({ activity, action }: Decision) =>
      `parr_id_actions=${action.id}&parr_id_ins_act=${activity.id}`;
    let taken = 0;
    return this.hold(
      decisions.map(({ activity }) => activity),
      async () => {
        for (const portion of portionsOf(decisions, queryOf, encodeURIComponent(comment))) {
          const reply = await this.#workflow
            .setWfInsActivitiesActions(
              portion.map(({ action }) => action.id),
              portion.map(({ activity }) => activity.id),
              comment,
            )
            .catch(() => undefined);
          // A dropped reply's decision may well have been taken, and the rest is not the next user's.
          if (hasApproverGone()) return taken;
          if (!isTaken(reply)) {
            this.#tellFailed(reply, taken, decisions.length);
            return taken;
          }
          this.done(portion);
          taken += portion.length;
        }
        return taken;
      },
    );
  }

  #tellFailed(reply: unknown, taken: number, all: number): void {
    // A text is a failed call's, which has been told in the server's own words.
    const told = typeof reply === 'string' ? reply : '';
    if (told && !taken) return;
    const message = [told || this.#failedText()];
    if (taken) message.push(this.#partlyTaken()(taken, all));
    this.#bar.show({ message: message.join('\n'), status: 0 }, LONG_MESSAGE_MS);
  }
}
