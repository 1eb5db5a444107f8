import { computed, DestroyRef, ErrorHandler, inject, Injectable, signal } from '@angular/core';
import type { MatDialogRef } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { ownTexts } from '../config/own-texts';
import { fetchOnFirstInput } from '../fetch-on-first-input';
import { HttpApiService } from '../http/http-api-service';
import { Writes } from '../http/writes';
import { NOT_ACCEPTED, SESSION_ENDED } from '../lost-session';
import { LONG_MESSAGE_MS, MessageBar } from '../message-bar/message-bar';
import { returnsLate } from '../returns-late';
import { UnsavedForms, type UnsavedForm } from '../unsaved-forms';
import { injectAuthDialogs } from './auth-dialogs';
import { AuthService } from './auth-service';
import { AuthUser, realId, type UserRecord } from './auth-user';

/**
 * Protects a form while it's unsaved. The user is asked before its changes are lost, and if the
 * session is lost, they sign in again over the open screen. Call it in a constructor.
 */
export function holdWhileUnsaved(form: UnsavedForm): void {
  inject(SessionHold);
  inject(DestroyRef).onDestroy(inject(UnsavedForms).add(form));
}

/**
 * If the session is lost while `isBusy`, the user signs in again over the open screen, and a
 * message asks them to repeat the request. A write under way has that effect by itself: use this
 * for other work, and for a write that isn't sent yet.
 */
export function holdSessionWhile(isBusy: () => boolean): void {
  const { busyChecks } = inject(SessionHold);
  busyChecks.add(isBusy);
  inject(DestroyRef).onDestroy(() => busyChecks.delete(isBusy));
}

/**
 * How somebody has signed in, if not with the form over the held screen:
 * - `beside`: at an identity provider's page, opened in another tab or over the phone app.
 * - `elsewhere`: in any other way, such as with the form in another tab.
 */
export type Way = 'beside' | 'elsewhere';

/**
 * Keeps the open screen for its user after their session is lost. `AuthService` calls `hold`, which
 * shows the sign-in form over the screen. After a sign-in it calls `admit`, which lets only that
 * user go on with the screen. This code loads with the portal, to keep the sign-in page small.
 */
@Injectable({ providedIn: 'root' })
export class SessionHold {
  readonly #api = inject(HttpApiService);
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
    en: (name) => `That account belongs to ${name}. To continue here, sign in with your own.`,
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
        'In another tab, your session ended or someone else signed in. Sign in again to continue here.',
      kept: 'What you typed is still there. It is lost only if you close without saving, or if somebody else signs in.',
      giveUp: 'Close without saving',
      leave: 'Sign out',
    },
  });
  /**
   * Why the screen is held: the session has ended (`expired`), the user has also been away for some
   * minutes (`away`), or another tab has signed out or signed in somebody else (`moved`).
   */
  readonly #reason = signal<'expired' | 'away' | 'moved'>('expired');
  /** Whether the held screen is hidden, since somebody else may be at this computer now. */
  readonly isVeiled = computed(() => this.#reason() !== 'expired');
  /** Settles when the previous sign-in dialog has closed. */
  #closed: Promise<unknown> = Promise.resolve();
  readonly busyChecks = new Set<() => boolean>();
  /** Whether the held screen has nothing unsaved, and only stays because its user just returned. */
  hasNothingUnsaved = false;

  constructor() {
    this.#auth.sessionHold = this;
    returnsLate().subscribe(() => {
      this.#api.isSessionInDoubt = true;
      // If the session was lost before this return, the screen is held already: cover it now.
      this.#reason.update((reason) => (reason === 'expired' ? 'away' : reason));
    });
    fetchOnFirstInput(() => this.#dialogs.fetchLogin());
  }

  /** The texts of the sign-in form over the held screen. */
  texts() {
    const { lost, moved, kept, giveUp, leave } = this.#texts();
    const notice = this.#reason() === 'moved' ? moved : lost;
    return this.#unsaved.isAny()
      ? { notice: `${notice} ${kept}`, giveUp }
      : { notice, giveUp: leave };
  }

  /**
   * Call this when the session is lost. Returns whether the open screen stays: it does for an
   * unsaved form, a write or other work under way, or a user who has just returned to it.
   */
  hold(endedByServer: boolean): boolean {
    const isBusy = this.#writes.isAnyUnderWay() || [...this.busyChecks].some((ask) => ask());
    const isBack = endedByServer && this.#api.isSessionInDoubt;
    this.#reason.set(isBack ? 'away' : endedByServer ? 'expired' : 'moved');
    this.hasNothingUnsaved = !isBusy && !this.#unsaved.isAny();
    const holds = isBack || !this.hasNothingUnsaved;
    if (holds) this.#askToSignIn();
    if (isBusy && endedByServer) void this.#tellWhenBack();
    return holds;
  }

  /** Hides the held screen, after another tab has signed out, or signed in another user. */
  veil(): void {
    this.#reason.set('moved');
  }

  /** Call this when somebody has signed in. Only the held screen's own user can go on with it. */
  async admit(record: UserRecord, way?: Way): Promise<AuthUser> {
    const held = this.#auth.getAuthUser();
    const [id, owner] = [Number(record.userId), realId(held)];
    if (id === Number(held.userId) && realId(record) === owner) return this.#auth.goOn(record);
    if (id === owner && way !== 'elsewhere') return this.#switchBackTo(held);
    if (way === 'beside') {
      const message = this.#notYours()(String(record.loginName));
      this.#bar.show({ message, status: 0 }, LONG_MESSAGE_MS);
    }
    // Another user only takes over this tab by signing in with the form over the held screen.
    if (way) return new AuthUser();

    await this.#auth.leave();
    await this.#auth.setAuthUser(record);
    void this.#router.navigateByUrl(this.#auth.getAuthOptionsVal('onLoginUrl'));
    return this.#auth.getAuthUser();
  }

  /**
   * The user has signed in as themselves, but was acting for another user on the held screen. So
   * this switches to that user again. `admit` then gets the reply to the switch, and lets them go
   * on.
   */
  async #switchBackTo(held: AuthUser): Promise<AuthUser> {
    const other = new AuthUser({ userId: held.userId });
    const isSuper = !!Number(held.superId);
    await firstValueFrom(
      isSuper ? this.#auth.superUser(other) : this.#auth.assessoriar(other, false),
    );
    // The switch has failed. The user already knows why, and the screen stays held.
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
        // The dialog's code can't be loaded, mostly since a new version was deployed. The form
        // stays, and the user decides when to load that version.
        (failure: unknown) => this.#errors.handleError(failure),
      );
  }

  async #follow(dialog: MatDialogRef<unknown>): Promise<void> {
    this.#closed = firstValueFrom(dialog.afterClosed(), { defaultValue: undefined });
    if (!this.#auth.held()) return dialog.close();
    // Only the dialog's button may discard what was typed, not Escape or a click outside.
    dialog.disableClose = true;
    const isOver = firstValueFrom(this.#auth.holdEnded).then(() => true);
    const closing = firstValueFrom(dialog.beforeClosed(), { defaultValue: undefined });
    if (await Promise.race([isOver, closing.then(() => false)])) dialog.close();
    else await this.#auth.leave(false);
  }
}
