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

type Identified = Pick<WorkflowActivity, 'id'>;

/** What is being done to a request. It holds back all else until it has ended. */
interface Work {
  ids: ReadonlySet<string>;
  kind: 'decision' | 'change';
  ended: Promise<unknown>;
}

const keyOf = ({ activity, action }: Decision) => `${activity.id}/${action.id}`;

/**
 * Asks for and sends decisions, and knows on which requests one, or a change, is under way: also after
 * their screen was left and opened again.
 */
@Injectable()
export class Decisions {
  readonly #workflow = inject(WorkflowService);
  readonly #question = inject(ActionQuestion);
  readonly #bar = inject(MessageBar);
  readonly #visit = inject(Visit);
  readonly #failedText = ownTexts(SUBMISSION_FAILED);
  readonly #partlyTaken = ownTexts(PARTLY_DONE);
  readonly #requestOf = ownTexts({
    pt: (who: string) => `Pedido de ${who}`,
    en: (who) => `Request of ${who}`,
  });
  readonly #holdTexts = ownTexts({
    pt: { decision: 'A enviar a decisão…', change: 'A alterar o pedido…' },
    en: { decision: 'Sending the decision…', change: 'Changing the request…' },
  });
  readonly #underWay = signalPerPerson<readonly Work[]>(() => []);
  /** The ids of the requests that the approver has marked, until they are decided. */
  readonly #marked = keptPerPerson(() => new Set<string>());

  constructor() {
    holdSessionWhile(() => this.#underWay().length > 0);
  }

  /** Gives the approver's comment, or nothing when it was not confirmed. */
  ask(decisions: Decision[], viewConfig: ViewConfig): Promise<string | undefined> {
    const [{ activity, action }, ...others] = decisions;
    const who = [activity.user_name, activity.user_key].filter(Boolean).join(', ');
    const data = {
      viewConfig,
      action: action.label,
      nregistos: decisions.length,
      about: others.length ? '' : this.#requestOf()(who),
    };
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

  isUnderWay(activity: Identified): boolean {
    return !!this.#workOn(activity);
  }

  /** What must end before anything else can be done to the request; nothing once it can. */
  whyHeld(activity: Identified): string {
    const work = this.#workOn(activity);
    return work ? this.#holdTexts()[work.kind] : '';
  }

  /** Settles once nothing is being done to the request: what is read now may be older. */
  async whenFree(activity: Identified): Promise<void> {
    for (let work; (work = this.#workOn(activity));) await work.ended.catch(() => {});
  }

  /** Nobody can decide on these activities, or change them, until `run` has ended. */
  async hold<R>(
    activities: Identified[],
    run: () => Promise<R>,
    kind: Work['kind'] = 'decision',
  ): Promise<R> {
    const ended = run();
    const work = { ids: new Set(activities.map(({ id }) => String(id))), kind, ended };
    this.#underWay.update((all) => [...all, work]);
    try {
      return await ended;
    } finally {
      this.#underWay.update((all) => all.filter((it) => it !== work));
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

  #workOn({ id }: Identified): Work | undefined {
    return this.#underWay().find(({ ids }) => ids.has(String(id)));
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
