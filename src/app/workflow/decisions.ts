import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { holdSessionWhile } from '@core/auth/session-hold';
import { ownTexts } from '@core/config/own-texts';
import { portionsOf } from '@core/http/portions';
import { nothingIfUnread } from '@core/http/read-reply';
import { LONG_MESSAGE_MS, MessageBar } from '@core/message-bar/message-bar';
import { UnsavedForms } from '@core/unsaved-forms';
import { keptPerPerson, signalPerPerson, Visit } from '@core/visit';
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

/** Why a decision was not taken, in the server's words. A failed call's have been told. */
export const reasonIn = (reply: unknown) =>
  typeof reply === 'string' ? reply : outcomeOf(reply).text;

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

const idOf = ({ id }: Identified) => String(id);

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
  readonly #auth = inject(AuthService);
  readonly #unsaved = inject(UnsavedForms);
  readonly #failedText = ownTexts(SUBMISSION_FAILED);
  readonly #requestOf = ownTexts({
    pt: (who: string) => `Pedido de ${who}`,
    en: (who) => `Request from ${who}`,
  });
  readonly #holdTexts = ownTexts({
    pt: { decision: 'A enviar a decisão…', change: 'A alterar o pedido…' },
    en: { decision: 'Sending the decision…', change: 'Changing the request…' },
  });
  readonly #goneTexts = ownTexts({
    pt: {
      one: (employee: string) => `O pedido de ${employee} já não está por decidir.`,
      many: (gone: number, all: number) => `${gone} de ${all} pedidos já não estão por decidir.`,
      changed: 'O pedido mudou desde que o abriu. Consulte-o de novo antes de decidir.',
      lastStep: ({ LastAction, InsUsrName = '' }: Partial<WorkflowHistoryEntry>) =>
        `Última ação: ${LastAction}, ${InsUsrName}.`,
    },
    en: {
      one: (employee) => `The request from ${employee} no longer waits for a decision.`,
      many: (gone, all) => `${gone} of ${all} requests no longer wait for a decision.`,
      changed: 'The request has changed since you opened it. View it again before you decide.',
      lastStep: ({ LastAction, InsUsrName = '' }) => `Last action: ${LastAction}, ${InsUsrName}.`,
    },
  });
  readonly #underWay = signalPerPerson<readonly Work[]>(() => []);
  /** The requests that the approver has marked, until they are decided, and whether each had a card. */
  readonly #marked = keptPerPerson(() => new Map<string, boolean>());
  readonly #gone = new Subject<ReadonlySet<string>>();

  /** The ids of requests that no longer wait for a decision. */
  readonly gone = this.#gone.asObservable();

  constructor() {
    // A decision begins with a read, which may be the first to meet a lost session.
    holdSessionWhile(() => this.#underWay().some(({ kind }) => kind === 'decision'));
  }

  /** Gives the approver's comment, or nothing when it was not confirmed. */
  ask(decisions: Decision[], viewConfig: ViewConfig): Promise<string | undefined> {
    const data = {
      viewConfig,
      action: decisions[0].action.label,
      nregistos: decisions.length,
      about: this.#nameOf(decisions),
    };
    return this.#question.ask(data, decisions.map(keyOf));
  }

  /** Their requests no longer wait, and the browser's "back" does not lead to one of them. */
  done(decisions: Decision[]): void {
    const ids = new Set(decisions.map(({ activity }) => idOf(activity)));
    this.#question.taken(decisions.map(keyOf));
    for (const id of ids) this.#marked().delete(id);
    const opened = this.#workflow.getSelectedActivity();
    if (opened && ids.has(idOf(opened))) this.#workflow.setSelectedActivity(undefined);
    this.#gone.next(ids);
  }

  /** For the next time that the server lists these activities, of which the first `cards` show. */
  keepMarks(activities: readonly WorkflowActivity[], cards: number): void {
    for (const [at, activity] of activities.entries()) {
      if (activity.selected) this.#marked().set(idOf(activity), at < cards);
      else this.#marked().delete(idOf(activity));
    }
  }

  isMarked(activity: WorkflowActivity): boolean {
    return this.#marked().has(idOf(activity));
  }

  /** "Select all" also marks what has no card yet. */
  isMarkedOnCard(activity: WorkflowActivity): boolean {
    return !!this.#marked().get(idOf(activity));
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
    const work = { ids: new Set(activities.map(idOf)), kind, ended };
    this.#underWay.update((all) => [...all, work]);
    // A decision may still wait for a read, so the browser asks before it closes the page.
    const isDecision = () => kind === 'decision';
    const release = this.#unsaved.add({ isUnsaved: isDecision, submitting: isDecision });
    try {
      return await ended;
    } finally {
      release();
      this.#underWay.update((all) => all.filter((it) => it !== work));
    }
  }

  /**
   * How many the server has taken, from the first on. The user has been told. With the steps that a
   * request had when the approver read it, it goes out only if there are no others.
   */
  async send(
    decisions: Decision[],
    comment: string,
    successText: string,
    steps: readonly WorkflowHistoryEntry[] = [],
  ): Promise<number> {
    const hasApproverGone = this.#visit.watch();
    const tellTaken = this.#bar.laterSuccess();
    const type = this.#workflow.getSelectedActivityType();
    const queryOf = ({ activity, action }: Decision) =>
      `parr_id_actions=${action.id}&parr_id_ins_act=${activity.id}`;
    let taken = 0;
    return this.hold(
      decisions.map(({ activity }) => activity),
      async () => {
        const change = steps.length && (await this.#findChange(decisions[0], steps));
        // Whoever signs in again is told to decide again.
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
          // The reply was dropped with the approver gone. Its decision may well have been taken,
          // and the rest is not the next user's.
          if (hasApproverGone()) return taken;
          if (!isTaken(reply)) break;
          this.done(portion);
          taken += portion.length;
        }
        if (taken === decisions.length) {
          tellTaken(successText);
          return taken;
        }
        const gone = (await this.#findGone(decisions, type)) ?? decisions.slice(0, taken);
        const message = await this.#explain(reply, gone, decisions);
        if (hasApproverGone()) return taken;
        if (message) this.#bar.show({ message, status: 0 }, LONG_MESSAGE_MS);
        return taken;
      },
    );
  }

  /** Whose request it is, where the decisions are about one alone. */
  #nameOf([{ activity }, ...others]: Decision[]): string {
    const who = [activity.user_name, activity.user_key].filter(Boolean).join(', ');
    return who && !others.length ? this.#requestOf()(who) : '';
  }

  #workOn(activity: Identified): Work | undefined {
    return this.#underWay().find(({ ids }) => ids.has(idOf(activity)));
  }

  /**
   * What others have done to the request since these steps were read. If it has ended, the server
   * refuses the decision itself.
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

  /** Those that no longer wait, by this try or because somebody was quicker; nothing if nobody knows. */
  async #findGone(decisions: Decision[], type?: WorkflowActivityType) {
    const waiting = type && (await this.#workflow.getWaitingIds(type));
    const gone = waiting && decisions.filter(({ activity }) => !waiting.has(idOf(activity)));
    if (gone) this.done(gone);
    return gone;
  }

  /** What a decision that was not confirmed still has to tell: its reason, and which requests have `gone`. */
  async #explain(reply: unknown, gone: Decision[], decisions: Decision[]): Promise<string> {
    const all = decisions.length;
    // A failure that became a report instead has its own words.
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
