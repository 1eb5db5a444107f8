import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { holdSessionWhile } from '@core/auth/session-hold';
import { ownTexts } from '@core/config/own-texts';
import { portionsOf } from '@core/http/portions';
import { nothingIfUnread } from '@core/http/read-reply';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { UnsavedForms } from '@core/unsaved-forms';
import { keptPerPerson, signalPerPerson, UserSession } from '@core/user-session';
import { sameEmployee } from '@framework/values/employee-number';
import type { ViewConfig } from '@framework/view-config/view-config';
import { outcomeOf } from '@shell/workflow/action-outcome';
import { ActionQuestion } from '@shell/workflow/submission/action-question';
import type {
  WorkflowAction,
  WorkflowActionReply,
  WorkflowActivity,
  WorkflowActivityType,
  WorkflowHistoryEntry,
} from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';

export const SUBMISSION_FAILED = { pt: 'Erro na submissão', en: 'The submission failed' };

export interface Decision {
  activity: WorkflowActivity;
  action: WorkflowAction;
}

export const isQueued = (activity: WorkflowActivity) => activity.has_activity_queue === 'Y';

export const isTaken = (reply?: WorkflowActionReply) => outcomeOf(reply).isTaken;

/** The server's reason for refusing a decision, or the error text of a failed call. */
export const reasonIn = (reply: unknown) =>
  typeof reply === 'string' ? reply : outcomeOf(reply).text;

/** The actions that the approver can choose from: none while the server processes the request. */
export function offeredActions(activity: WorkflowActivity): WorkflowAction[] {
  return isQueued(activity) ? [] : activity.actions;
}

type Identified = Pick<WorkflowActivity, 'id'>;

/**
 * A decision or change that is being sent. Until it has ended, nothing else can be done to its
 * requests.
 */
interface PendingSend {
  ids: ReadonlySet<string>;
  kind: 'decision' | 'change';
  ended: Promise<unknown>;
}

const idOf = ({ id }: Identified) => String(id);

const keyOf = ({ activity, action }: Decision) => `${activity.id}/${action.id}`;

/**
 * Asks for and sends decisions. Remembers which requests have a decision or change under way, even
 * after the user leaves the screen.
 */
@Injectable()
export class Decisions {
  readonly #workflow = inject(WorkflowService);
  readonly #question = inject(ActionQuestion);
  readonly #bar = inject(MessageBar);
  readonly #userSession = inject(UserSession);
  readonly #auth = inject(AuthService);
  readonly #unsaved = inject(UnsavedForms);
  readonly #failedText = ownTexts(SUBMISSION_FAILED);
  readonly #requestOf = ownTexts({
    pt: (who: string) => `Pedido de ${who}`,
    en: (who) => `Request from ${who}`,
  });
  readonly #sendingTexts = ownTexts({
    pt: { decision: 'A enviar a decisão…', change: 'A alterar o pedido…' },
    en: { decision: 'Sending the decision…', change: 'Changing the request…' },
  });
  readonly #goneTexts = ownTexts({
    pt: {
      one: (employee: string) => `O pedido de ${employee} já não está pendente da sua decisão.`,
      many: (gone: number, all: number) =>
        `${gone} de ${all} pedidos já não estão pendentes da sua decisão.`,
      changed: 'O pedido mudou desde que o abriu. Consulte-o de novo antes de decidir.',
      lastStep: ({ LastAction, InsUsrName = '' }: Partial<WorkflowHistoryEntry>) =>
        `Última ação: ${LastAction}, ${InsUsrName}.`,
    },
    en: {
      one: (employee) => `The request from ${employee} is no longer pending your decision.`,
      many: (gone, all) => `${gone} of ${all} requests are no longer pending your decision.`,
      changed: 'The request has changed since you opened it. View it again before you decide.',
      lastStep: ({ LastAction, InsUsrName = '' }) => `Last action: ${LastAction}, ${InsUsrName}.`,
    },
  });
  readonly #underWay = signalPerPerson<readonly PendingSend[]>(() => []);
  /**
   * The ids of the requests that the approver has marked and not decided yet. The value is true if
   * the request's card was visible.
   */
  readonly #marked = keptPerPerson(() => new Map<string, boolean>());
  readonly #gone = new Subject<ReadonlySet<string>>();

  /** The ids of requests that no longer wait for a decision. */
  readonly gone = this.#gone.asObservable();

  constructor() {
    // A decision may start with a read, which may be the first request to find the session lost.
    // The screen must then stay open, with the sign-in form over it.
    holdSessionWhile(() => this.#underWay().some(({ kind }) => kind === 'decision'));
  }

  /** Asks the approver to confirm. Gives their comment, or `undefined` if they cancel. */
  ask(decisions: Decision[], viewConfig: ViewConfig): Promise<string | undefined> {
    const data = {
      viewConfig,
      action: decisions[0].action.label,
      nregistos: decisions.length,
      about: this.#nameOf(decisions),
    };
    return this.#question.ask(data, decisions.map(keyOf));
  }

  /**
   * Treats the requests as decided: they leave the inbox, and the browser's "back" no longer opens
   * them.
   */
  done(decisions: Decision[]): void {
    const ids = new Set(decisions.map(({ activity }) => idOf(activity)));
    this.#question.forgetComments(decisions.map(keyOf));
    for (const id of ids) this.#marked().delete(id);
    const opened = this.#workflow.getSelectedActivity();
    if (opened && ids.has(idOf(opened))) this.#workflow.setSelectedActivity(undefined);
    this.#gone.next(ids);
  }

  /**
   * Remembers which activities are marked, for when the server lists them again. Only the first
   * `cards` of them have a visible card.
   */
  keepMarks(activities: readonly WorkflowActivity[], cards: number): void {
    for (const [at, activity] of activities.entries()) {
      if (activity.selected) this.#marked().set(idOf(activity), at < cards);
      else this.#marked().delete(idOf(activity));
    }
  }

  isMarked(activity: WorkflowActivity): boolean {
    return this.#marked().has(idOf(activity));
  }

  /**
   * Whether the activity was marked while its card was visible. "Select all" also marks those
   * without a card yet.
   */
  isMarkedOnCard(activity: WorkflowActivity): boolean {
    return !!this.#marked().get(idOf(activity));
  }

  isUnderWay(activity: Identified): boolean {
    return !!this.#pendingSendOf(activity);
  }

  /**
   * Says that a decision on the request, or a change to it, is still being sent. "" if none is.
   */
  whyHeld(activity: Identified): string {
    const pending = this.#pendingSendOf(activity);
    return pending ? this.#sendingTexts()[pending.kind] : '';
  }

  /**
   * Resolves when no decision or change of the request is being sent. Read its data only then:
   * earlier data may be outdated.
   */
  async whenFree(activity: Identified): Promise<void> {
    for (let pending; (pending = this.#pendingSendOf(activity));)
      await pending.ended.catch(() => {});
  }

  /** Calls `run`. Until it ends, the user can't decide on these activities or change them. */
  async hold<R>(
    activities: Identified[],
    run: () => Promise<R>,
    kind: PendingSend['kind'] = 'decision',
  ): Promise<R> {
    const ended = run();
    const pending = { ids: new Set(activities.map(idOf)), kind, ended };
    this.#underWay.update((all) => [...all, pending]);
    // Count a decision as unsaved, so that the browser asks before it closes the page: a decision
    // may start with a read, and not have been sent yet.
    const isDecision = () => kind === 'decision';
    const release = this.#unsaved.add({ isUnsaved: isDecision, submitting: isDecision });
    try {
      return await ended;
    } finally {
      release();
      this.#underWay.update((all) => all.filter((it) => it !== pending));
    }
  }

  /**
   * Sends the decisions, in several requests if there are many. Stops at the first request that
   * isn't confirmed. Gives the number of confirmed decisions, after informing the user. `steps` is
   * the history that the approver has read: if others have added to it and the approval is still
   * open, nothing is sent.
   */
  async send(
    decisions: Decision[],
    comment: string,
    successText: string,
    steps: readonly WorkflowHistoryEntry[] = [],
  ): Promise<number> {
    const hasApproverGone = this.#userSession.watch();
    const tellTaken = this.#bar.laterSuccess();
    const type = this.#workflow.getSelectedActivityType();
    const queryOf = ({ activity, action }: Decision) =>
      `parr_id_actions=${action.id}&parr_id_ins_act=${activity.id}`;
    let taken = 0;
    return this.hold(
      decisions.map(({ activity }) => activity),
      async () => {
        const change = steps.length && (await this.#findChange(decisions[0], steps));
        // If the session was lost, the user is told to decide again after signing in.
        if (hasApproverGone() || this.#auth.held()) return taken;
        if (change) {
          this.#bar.show({ message: change, status: 0 }, LONG_MESSAGE_MS);
          return taken;
        }
        let reply: WorkflowActionReply | undefined;
        for (const portion of portionsOf(decisions, queryOf, encodeURIComponent(comment))) {
          reply = await this.#workflow
            .setWfInsActivitiesActions(
              portion.map(({ action }) => action.id),
              portion.map(({ activity }) => activity.id),
              comment,
            )
            .catch(() => undefined);
          // The approver has signed out meanwhile, so the reply was dropped. The server may still
          // have taken this decision, but the next user must not send the remaining ones.
          if (hasApproverGone()) return taken;
          if (!isTaken(reply)) break;
          this.done(portion);
          taken += portion.length;
        }
        if (taken === decisions.length) {
          tellTaken(successText);
          return taken;
        }
        const gone = (await this.#dropGone(decisions, type)) ?? decisions.slice(0, taken);
        const message = await this.#explain(reply, gone, decisions);
        if (hasApproverGone()) return taken;
        if (message) this.#bar.show({ message, status: 0 }, LONG_MESSAGE_MS);
        return taken;
      },
    );
  }

  /** Names the requester if there is only one decision; otherwise "". */
  #nameOf([{ activity }, ...others]: Decision[]): string {
    const who = [activity.user_name, activity.user_key].filter(Boolean).join(', ');
    return who && !others.length ? this.#requestOf()(who) : '';
  }

  #pendingSendOf(activity: Identified): PendingSend | undefined {
    return this.#underWay().find(({ ids }) => ids.has(idOf(activity)));
  }

  /**
   * What others have done to the request since `steps` were read, as a text for the user. "" if
   * they have done nothing, or if the request has ended: the server then refuses the decision.
   */
  async #findChange({ activity }: Decision, steps: readonly WorkflowHistoryEntry[]) {
    const read = this.#workflow.getHistorico(activity.id_ins_model, { quiet: true });
    const now = (await read.catch(nothingIfUnread)) ?? steps;
    const own = this.#auth.getAuthUser().userCode;
    const change = now
      .slice(steps.length)
      .findLast(({ InsUsrKey }) => !sameEmployee(InsUsrKey, own));
    if (!change || !now.at(-1)?.Assigns?.length) return '';
    const { changed, lastStep } = this.#goneTexts();
    return `${changed}\n${lastStep(change)}`;
  }

  /**
   * Removes requests from the inbox if they no longer wait for a decision. Returns their decisions,
   * or `undefined` if it's unknown which requests still wait.
   */
  async #dropGone(decisions: Decision[], type?: WorkflowActivityType) {
    const waiting = type && (await this.#workflow.getWaitingIds(type));
    const gone = waiting && decisions.filter(({ activity }) => !waiting.has(idOf(activity)));
    if (gone) this.done(gone);
    return gone;
  }

  /**
   * What to tell the user about decisions that were not confirmed: the reason, and which requests
   * no longer wait (`gone`).
   */
  async #explain(reply: unknown, gone: Decision[], decisions: Decision[]): Promise<string> {
    const all = decisions.length;
    // In production, a failed call may have become an error report, which informs the user itself.
    const isReported = !!reply && typeof reply === 'string' && !this.#bar.shows(reply);
    if (isReported && !gone.length) return '';
    const { one, many, lastStep } = this.#goneTexts();
    const lines = [reasonIn(reply) || (gone.length < all ? this.#failedText() : '')];
    if (!gone.length) lines.unshift(this.#nameOf(decisions));
    if (gone.length > 1) lines.push(many(gone.length, all));
    if (gone.length === 1) {
      const [{ activity }] = gone;
      const step = await this.#workflow.getDetalhes(String(activity.id_ins_model));
      lines.push(one(activity.user_key));
      if (step.LastAction) lines.push(lastStep(step));
    }
    return lines.filter(Boolean).join('\n');
  }
}
