import { DestroyRef, ErrorHandler, inject, Injectable, signal } from '@angular/core';
import type { MatDialogRef } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { ownTexts } from '../config/own-texts';
import { fetchOnFirstMove } from '../fetch-on-first-move';
import { Writes } from '../http/writes';
import { NOT_ACCEPTED, SESSION_ENDED } from '../lost-session';
import { LONG_MESSAGE_MS, MessageBar } from '../message-bar/message-bar';
import { returnsLate } from '../returns-late';
import { UnsavedForms, type UnsavedForm } from '../unsaved-forms';
import { injectAuthDialogs } from './auth-dialogs';
import { AuthService } from './auth-service';
import { AuthUser, realId, type UserRecord } from './auth-user';

/** So soon after a return the screen is being read again, which may be the first to meet a lost session. */
const BACK_MS = 60_000;

/**
 * While the form is unsaved, the user is asked before it is left, and whatever takes its session asks
 * for the sign-in above it. Call it in a constructor.
 */
export function holdWhileUnsaved(form: UnsavedForm): void {
  inject(SessionHold);
  inject(DestroyRef).onDestroy(inject(UnsavedForms).add(form));
}

/**
 * While `isBusy`, a lost session asks for the sign-in above the screen, and the user then hears
 * that the request must be made again. A write under way has that effect by itself: this is for
 * other work, and for a write that has yet to go out.
 */
export function holdSessionWhile(isBusy: () => boolean): void {
  const { others } = inject(SessionHold);
  others.add(isBusy);
  inject(DestroyRef).onDestroy(() => others.delete(isBusy));
}

/**
 * Where someone has signed in, if not in the form above a held screen: at a provider's page
 * beside it, or on another tab.
 */
export type Way = 'beside' | 'elsewhere';

/**
 * Keeps a screen for its own person while their session is gone. `AuthService` calls it: `hold` asks for
 * the sign-in above the screen, and `admit` judges whoever signs in then. It comes with the portal, so
 * the sign-in page does without it.
 */
@Injectable({ providedIn: 'root' })
export class SessionHold {
  readonly #auth = inject(AuthService);
  readonly #dialogs = injectAuthDialogs();
  readonly #errors = inject(ErrorHandler);
  readonly #bar = inject(MessageBar);
  readonly #router = inject(Router);
  readonly #unsaved = inject(UnsavedForms);
  readonly #writes = inject(Writes);
  readonly #notAccepted = ownTexts(NOT_ACCEPTED);
  readonly #notYours = ownTexts({
    pt: (name: string) => `Essa conta é de ${name}. Para continuar aqui, entre com a sua.`,
    en: (name) => `That account belongs to ${name}. To go on here, sign in with your own.`,
  });
  readonly #texts = ownTexts({
    pt: {
      lost: SESSION_ENDED.pt,
      moved:
        'Noutro separador, a sessão terminou ou passou a ser de outro utilizador. Entre de novo para continuar aqui.',
      kept: 'O que escreveu continua lá. Só se perde se fechar sem gravar, ou se entrar outra pessoa.',
      giveUp: 'Fechar sem gravar',
      leave: 'Sair',
    },
    en: {
      lost: SESSION_ENDED.en,
      moved:
        'In another tab the session has ended, or now belongs to another user. Sign in again to go on here.',
      kept: 'What you typed is still there. It is lost only if you close without saving, or if somebody else signs in.',
      giveUp: 'Close without saving',
      leave: 'Sign out',
    },
  });
  readonly #isVeiled = signal(false);
  /** Somebody else may be at this computer now, and what is held is not theirs to read. */
  readonly isVeiled = this.#isVeiled.asReadonly();
  /** Settles once the former sign-in dialog has closed. */
  #closed: Promise<unknown> = Promise.resolve();
  readonly others = new Set<() => boolean>();
  /** The held screen has nothing to lose: it stays only for whoever has come back to it. */
  isSpare = false;
  /** When the user last came back after some minutes. */
  #backAt = -Infinity;

  constructor() {
    this.#auth.holder = this;
    returnsLate().subscribe(() => {
      if (this.#auth.getAuthUser().userId >= 0) this.#backAt = Date.now();
    });
    fetchOnFirstMove(() => this.#dialogs.fetchLogin());
  }

  /** What the sign-in form says above the screen. */
  texts() {
    const { lost, moved, kept, giveUp, leave } = this.#texts();
    const notice = this.isVeiled() ? moved : lost;
    return this.#unsaved.isAny()
      ? { notice: `${notice} ${kept}`, giveUp }
      : { notice, giveUp: leave };
  }

  /**
   * The session has gone. Gives whether the screen stays, for a changed form, a write under way, or
   * whoever comes back to it.
   */
  hold(endedByServer: boolean): boolean {
    this.#isVeiled.set(!endedByServer);
    const isBusy = this.#writes.isAnyUnderWay() || [...this.others].some((ask) => ask());
    const isBack = endedByServer && Date.now() - this.#backAt < BACK_MS;
    this.isSpare = !isBusy && !this.#unsaved.isAny();
    const holds = isBack || !this.isSpare;
    if (holds) this.#askToSignIn();
    if (isBusy && endedByServer) void this.#tellWhenBack();
    return holds;
  }

  /**
   * Hides the held screen, where another tab has signed out, or somebody else in, after the server had
   * ended the session.
   */
  veil(): void {
    this.#isVeiled.set(true);
  }

  /** Someone is signed in. Only the screen's own person goes on with it. */
  async admit(record: UserRecord, way?: Way): Promise<AuthUser> {
    const held = this.#auth.getAuthUser();
    const [id, owner] = [Number(record.userId), realId(held)];
    if (id === Number(held.userId) && realId(record) === owner) return this.#auth.goOn(record);
    if (id === owner && way !== 'elsewhere') return this.#actAgain(held);
    if (way === 'beside') {
      const message = this.#notYours()(String(record.loginName));
      this.#bar.show({ message, status: 0 }, LONG_MESSAGE_MS);
    }
    // Only the form above the screen lets somebody else in.
    if (way) return new AuthUser();

    await this.#auth.leave();
    await this.#auth.setAuthUser(record);
    void this.#router.navigateByUrl(this.#auth.getAuthOptionsVal('onLoginUrl'));
    return this.#auth.getAuthUser();
  }

  /**
   * The new session is the user's own, but the held screen is about someone for whom they acted, so
   * this switches to that person again. `admit` gets the answer to the switch, and lets them go on.
   */
  async #actAgain(held: AuthUser): Promise<AuthUser> {
    const other = new AuthUser({ userId: held.userId });
    const isSuper = !!Number(held.superId);
    await firstValueFrom(
      isSuper ? this.#auth.superUser(other) : this.#auth.assessoriar(other, false),
    );
    // The user has read why not, and the screen stays held.
    if (this.#auth.held()) throw new Error('The user may not act for the same person again');
    return held;
  }

  async #tellWhenBack(): Promise<void> {
    const isSameUser = await firstValueFrom(this.#auth.holdEnded);
    if (isSameUser) this.#bar.show({ message: this.#notAccepted(), status: 0 }, LONG_MESSAGE_MS);
  }

  #askToSignIn(): void {
    this.#closed
      .then(() => this.#dialogs.login())
      .then(
        (dialog) => dialog && this.#follow(dialog),
        // The dialog's code can't be had, since a new version is up. The form stays, and the user
        // decides when to load that version.
        (failure: unknown) => this.#errors.handleError(failure),
      );
  }

  async #follow(dialog: MatDialogRef<unknown>): Promise<void> {
    this.#closed = firstValueFrom(dialog.afterClosed(), { defaultValue: undefined });
    if (!this.#auth.held()) return dialog.close();
    // Only the dialog's button gives up what was typed, and no Escape or click beside it.
    dialog.disableClose = true;
    const isOver = firstValueFrom(this.#auth.holdEnded).then(() => true);
    const closing = firstValueFrom(dialog.beforeClosed(), { defaultValue: undefined });
    if (await Promise.race([isOver, closing.then(() => false)])) dialog.close();
    else await this.#auth.leave(false);
  }
}
