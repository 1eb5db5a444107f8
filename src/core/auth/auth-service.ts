import { HttpContext } from '@angular/common/http';
import { computed, DOCUMENT, inject, Injectable, signal, untracked } from '@angular/core';
import { Router } from '@angular/router';
import {
  BehaviorSubject,
  catchError,
  defer,
  EMPTY,
  finalize,
  firstValueFrom,
  from,
  map,
  mergeMap,
  of,
  Subject,
  type Observable,
} from 'rxjs';
import { ConfigService } from '../config/config-service';
import { ownTexts } from '../config/own-texts';
import { isOwn, OUTDATED, UNCONFIRMED_TEXTS, type ApiResponse } from '../http/api-response';
import { HttpApiService } from '../http/http-api-service';
import { WITHOUT_TOKEN } from '../http/without-token';
import { isRecord } from '../is-record';
import { UnsavedForms } from '../unsaved-forms';
import { Visit } from '../visit';
import { injectAuthDialogs, LOGIN_DIALOG_ID } from './auth-dialogs';
import { sharedRecord } from './auth-options';
import { AuthScreenOptions } from './auth-screen-options';
import {
  AuthUser,
  expiredIn,
  NO_RIGHTS,
  signedInBy,
  userIn,
  withPhotoAddress,
  type AuthUserList,
  type UserRecord,
} from './auth-user';
import { IdentityProviders, type SignInProviders } from './identity-providers';
import { followOtherTabs } from './other-tabs';
import { OWED_LATER, OwedSignOut } from './owed-sign-out';
import { injectSessionCheck, type Unsettled } from './session-check';
import type { SessionHold, Way } from './session-hold';
import { SessionStore } from './session-store';
import { injectUserList } from './user-list';

const QUIET_AFTER_LOSS_MS = 1000;
/** A session that is lost this soon after a sign-in has never begun. */
const FIRST_MOMENTS_MS = 10_000;

/**
 * What has become of the session of whoever was signed in here. It has `ended`, or never began, since the
 * browser `refused` the server's cookie. Or the open screen is `held` for them, perhaps with a provider's
 * page open `beside` it. `docs/architecture.md` tells what leads from one to the next.
 */
type Loss = 'ended' | 'refused' | 'held' | 'beside';

/** Knows who is signed in. Every getter reads a signal, so templates follow it. */
@Injectable({ providedIn: 'root' })
export class AuthService extends AuthScreenOptions {
  readonly #api = inject(HttpApiService);
  readonly #unconfirmed = ownTexts(UNCONFIRMED_TEXTS);
  readonly #config = inject(ConfigService);
  readonly #store = inject(SessionStore);
  readonly #signOut = inject(OwedSignOut);
  readonly #dialogs = injectAuthDialogs();
  readonly #providers = inject(IdentityProviders);
  readonly #visit = inject(Visit);
  readonly #unsaved = inject(UnsavedForms);
  readonly #router = inject(Router);
  readonly #document = inject(DOCUMENT);

  readonly #user = sharedRecord(new AuthUser());
  readonly #users = injectUserList('users');
  readonly #assessoriaUsers = injectUserList('assessoria/users');
  readonly #loss = signal<Loss | undefined>(undefined);
  readonly #userChange = new Subject<AuthUser>();
  readonly #holdEnded = new Subject<boolean>();
  #loginReply?: ApiResponse;
  /** Who may only change their expired password, perhaps above somebody else's screen. */
  #expired?: UserRecord;
  /** Until then nobody asks the server, which would only report the lost session again. */
  #quietUntil = 0;
  /** When the user signed in, until the session has served once. */
  #unprovenSince = -Infinity;

  /** Set from the moment a signed-in user loses the session until the next sign-in. */
  readonly loss = this.#loss.asReadonly();
  /** Holds a screen for its own person. It comes with the first form. */
  holder?: SessionHold;
  /**
   * The user record stays for the sake of an unsaved form, until its own person is back or gives it up.
   * Nobody is signed in here, and nothing else goes out.
   */
  readonly held = computed(() => ['held', 'beside'].includes(this.#loss() ?? ''));
  /** Emits whether it was the same user who came back. */
  readonly holdEnded = this.#holdEnded.asObservable();
  /** When the user last signed in again above the screen. */
  heldUntil = -Infinity;

  /**
   * Set while only the server can say who is signed in: it is changing that, or stays silent. Until
   * then nobody may type.
   */
  readonly unsettled = new BehaviorSubject<Unsettled | undefined>(undefined);
  readonly #check = injectSessionCheck((reason) => this.unsettled.next(reason));
  readonly tryAgain = this.#check.tryAgain;

  /** Settles once the stored token of a kind that this build does not use is gone. */
  readonly tokensCleaned = this.#config.loadEnded.then(async () => {
    const { services, source } = this.#config.getEnv();
    if (services !== 'node') await this.#store.remove('jwt');
    if (source === 'web') await this.#store.remove('cookie');
  });

  constructor() {
    super();
    if (this.#config.isAppMobile()) this.setAuthOptions({ onLogoutUrl: 'auth' });
    this.#api.getUnauthorizedObs().subscribe(() => this.#loseSession());
    followOtherTabs((signedInId) => this.#followTab(signedInId));
  }

  /**
   * Only a sign-in that succeeds changes anything: another tab may be open on the same person's
   * session, and lives on it until the new one is there. Fails when the reply holds a text in place
   * of a user; so do the session check and the switches.
   */
  login(user: string, password: string): Observable<AuthUser> {
    return defer(async () => {
      const server = this.#store.server();
      const context = new HttpContext().set(WITHOUT_TOKEN, true);
      // Phones put a blank after a word that they complete.
      const body = { user: user.trim(), password };
      const send = () => this.#api.post(this.#path('login'), body, { context, heavy: false });
      let reply = (await this.#signOut.settle()) ? await firstValueFrom(send()) : OUTDATED;
      // The reply that nobody takes, or that was lost, may still have left a cookie.
      let isLost = reply.outdated
        ? server !== this.#store.server() || this.#current().userId < 0
        : !isOwn(reply) && signedInBy(reply) === undefined;
      // Whom another tab has signed in.
      const elsewhere = Number((await this.#store.get('user'))?.trim() || -1);
      if (isLost && !reply.outdated && elsewhere >= 0) {
        // That tab's session lives on, or this lost sign-in has taken its place. Either is in use,
        // so nothing is owed.
        isLost = false;
        const now = await this.#check.askPlainly();
        if (Number(signedInBy(now)?.userId ?? elsewhere) !== elsewhere) reply = now;
      }
      this.#loginReply = reply;
      if (isLost) await this.#signOut.owe(server);
      const record = userIn(reply);
      const expired = expiredIn(reply);
      // Where the server opens no session to change the password, another tab's lives on.
      if (!record && (!expired || elsewhere >= 0)) return new AuthUser(expired);
      await this.#store.removeTokens();
      this.#expired = expired;
      await this.#signOut.forget();
      // Owed from now on, so that a reload under the change-password dialog lets nobody in.
      if (expired) await this.#signOut.owe(server, OWED_LATER);
      this.#unprovenSince = Date.now();
      if (record) return this.#enter(record);
      await this.#keepToken(expired?.jwt);
      return new AuthUser(expired);
    });
  }

  /** What the server answered to the last `login`: the signed-out user alone does not say why. */
  getLoginReply(): ApiResponse | undefined {
    return this.#loginReply;
  }

  checkSession(): Observable<AuthUser> {
    return defer(() => {
      if (untracked(this.held)) return of(new AuthUser());
      if (this.#expired) return this.logout();
      return Date.now() < this.#quietUntil || this.#current().userId >= 0
        ? of(this.#current())
        : this.#askForSession();
    });
  }

  isAuthenticated(): Observable<boolean> {
    return this.checkSession().pipe(map((user) => user.userId >= 0));
  }

  /** Signs out on the device at once. The server's answer is not waited for. */
  logout(): Observable<AuthUser> {
    return defer(() => {
      void this.#signOut.owe();
      void this.#signOut.send();
      void this.#store.takeReturn();
      this.tryAgain();
      this.#expired = undefined;
      // Above a held screen only the session for an expired password ends: the screen still waits
      // for its user.
      if (untracked(this.held)) return of(new AuthUser());
      this.unsetAuthUser();
      this.#loss.set(undefined);
      return of(this.#current());
    });
  }

  /** Signs out whose password has expired, unless somebody has signed in since. */
  async endExpired(): Promise<void> {
    if (this.#expired) await firstValueFrom(this.logout());
  }

  /** Has the server open its session from the stored value of a provider sign-in. */
  setCookies(): Observable<ApiResponse> {
    return this.#api.post(this.#path('stateCookies'), {}, { heavy: false });
  }

  /** The session check after a provider sign-in, which asks the server whatever was known before. */
  enterProviderSession(): Observable<AuthUser> {
    return this.#askForSession('beside');
  }

  getActiveUsers(search: string): Observable<AuthUserList> {
    return this.#users.search(search);
  }

  getAssessoriaUsers(search: string): Observable<AuthUserList> {
    return this.#assessoriaUsers.search(search);
  }

  /** Acts as a picked user; given the signed-in user while acting, returns to the real one. */
  superUser(user: AuthUser): Observable<AuthUser> {
    const superUserId = String(Number(user.superId) || user.userId);
    return this.#switchIdentity(
      this.#api.post(this.#path('superUser'), { superUserId }, { heavy: false }),
    );
  }

  assessoriar(user: AuthUser, exit: boolean): Observable<AuthUser> {
    const body = { loginId: String(user.userId), exit };
    return this.#switchIdentity(
      this.#api.put(this.#path('assessoria/user'), body, { heavy: false }),
    );
  }

  /** Shows the server's answer, and yields its status. `codigo`: whose password it is. */
  changePass(
    oldPass: string,
    newPass: string,
    checkPass: string,
    codigo = this.#current().userCode,
  ): Observable<number> {
    const url = this.#path('changePass');
    const data = { codigo, oldPass, newPass, checkPass };
    return this.#api.put(url, data, { write: 'unseen' }).pipe(
      map((reply) => {
        if (reply.outdated) return reply.status;
        // An answer without an envelope has changed no password.
        const { status, message } = reply.bare
          ? { status: 0, message: [this.#unconfirmed()] }
          : reply;
        if (status > 0) this.#api.handleSuccessMessage(message[0]);
        // The answer is shown as a warning: an error may only have been reported, and the user
        // needs the reason.
        else this.#api.handleErrorMessage(message, { url, method: 'PUT' }, 0);
        return status;
      }),
    );
  }

  getProviders(): Observable<SignInProviders | undefined> {
    return this.#providers.read();
  }

  /**
   * Leaves for an identity provider, whose page opens beside a held screen. False when it could not
   * be shown.
   */
  async loginProvider(key: string): Promise<boolean> {
    if (!(await this.#signOut.settle()) || !(await this.#signOut.isOver())) return false;
    await this.#store.removeTokens();
    // This fails when the device's storage is full, and the user can go all the same.
    await this.#store.expectReturn().catch(() => {});
    const isHeld = untracked(this.held) && !this.holder?.isSpare;
    if (isHeld) this.#loss.set('beside');
    return this.#providers.open(key, isHeld);
  }

  /** The same object through every switch of identity; a sign-out makes a new one. */
  getAuthUser(): AuthUser {
    return this.#user.get();
  }

  /** Emits on sign-in and on a change of identity, not on sign-out. */
  getAuthUserChange(): Observable<AuthUser> {
    return this.#userChange.asObservable();
  }

  /** The user changes at once; the promise tells when later requests will carry the token. */
  setAuthUser(reply: unknown): Promise<void> {
    if (!isRecord(reply)) throw new Error('The reply holds no user');
    const record = withPhotoAddress(reply, this.#api.getHttpServer());
    const formerId = this.#current().userId;
    const isNobody = Number(record.userId) < 0;
    if (isNobody) this.#user.replace(new AuthUser(record));
    else this.#user.merge(record.userId === formerId ? record : { ...NO_RIGHTS, ...record });

    const user = this.#current();
    if (user.userId >= 0 && !untracked(this.held)) this.#loss.set(undefined);
    this.#visit.passTo(Number(user.userId));
    if (isNobody || user.userId !== formerId) this.#userChange.next(user);
    if (!isNobody && !this.#expired) void this.#store.set('user', String(user.userId));
    return this.#keepToken(record.jwt);
  }

  unsetAuthUser(): void {
    this.#forgetUser();
    void this.#store.removeTokens();
  }

  getUsersList(): AuthUserList {
    return this.#users.get();
  }

  getAssessoriaUsersList(): AuthUserList {
    return this.#assessoriaUsers.get();
  }

  /** Changes the signed-in user in place, so that screens redraw; the user-change stream stays silent. */
  updateAuthUser(fields: Partial<AuthUser>): void {
    this.#user.merge(fields);
  }

  setAuthUserInfo(info: string): void {
    this.updateAuthUser({ info });
  }

  setAuthUserSuper(): void {
    this.updateAuthUser({ hasSuperAccess: true });
  }

  /** For whoever had an answer that only a session gets. */
  confirmSession(): void {
    this.#unprovenSince = -Infinity;
  }

  /** For the `holder`: the held screen's own person is back. */
  async goOn(record: UserRecord): Promise<AuthUser> {
    await this.setAuthUser({ ...record, userId: this.#current().userId });
    this.#endHold(true);
    return this.#current();
  }

  /**
   * Closes every dialog and leaves the portal, without a word to the server and with its token left
   * alone. `isOver`: nobody needs to ask whether someone else is signed in.
   */
  async leave(isOver = true): Promise<void> {
    this.#quietUntil = isOver ? Date.now() + QUIET_AFTER_LOSS_MS : 0;
    this.#forgetUser();
    await this.#goToSignIn();
  }

  #current(): AuthUser {
    return untracked(this.#user.get);
  }

  #path(operation: string): string {
    return this.#config.restPath(`auth/{client}/{source}/${operation}`);
  }

  /**
   * For when it is in doubt who is signed in. A session that proves lost has been dealt with then.
   */
  #askAgain(way: Way): Observable<AuthUser> {
    return this.#askForSession(way).pipe(catchError(() => of(this.#current())));
  }

  /** Whoever was signed in stays so until the server itself says no, however long that takes. */
  #askForSession(way?: Way): Observable<AuthUser> {
    return this.#check.ask().pipe(
      mergeMap(async (reply) => {
        const record = reply.outdated ? undefined : userIn(reply);
        if (record) return this.#enter(record, way);
        if (untracked(this.held)) return new AuthUser();
        if (reply.outdated) return this.#current();
        // An error may come from a gateway, or from a server without its database, while the
        // session lives on. Signing out keeps anybody else from getting into it.
        const mayLive = reply.status < 0 && (await this.#store.endedSignedIn());
        if (mayLive) return firstValueFrom(this.logout());
        void this.#store.end();
        this.unsetAuthUser();
        return this.#current();
      }),
      finalize(() => this.unsettled.next(undefined)),
    );
  }

  /** Gives nothing when the user stays for the sake of an unsaved form. */
  #switchIdentity(call: Observable<ApiResponse>): Observable<AuthUser> {
    return defer(async () => untracked(this.held) || this.#unsaved.mayLeave()).pipe(
      mergeMap((mayLeave) => (mayLeave ? this.#settle(call) : EMPTY)),
    );
  }

  /** From the call on the server may take this client for someone else, so nothing else goes out. */
  #settle(call: Observable<ApiResponse>): Observable<AuthUser> {
    let end: (() => void) | undefined;
    if (!untracked(this.held)) this.#api.pause = new Promise<void>((resolve) => (end = resolve));
    this.unsettled.next('switching');
    // A reload loses the answer and has to ask for it, so the device remembers the switch, unless
    // its storage is full.
    const remembered = this.#store.set('switch', `${this.#current().userId} ${Date.now()}`);
    return from(remembered.catch(() => {})).pipe(
      mergeMap(() => call),
      mergeMap(async (reply) => {
        // Where no answer came the page may just be closing, and the switch stays remembered.
        if (reply.httpStatus !== 0) await this.#store.remove('switch');
        const record = reply.status > 0 && userIn(reply);
        if (record) return this.#enter(record, 'elsewhere');
        const isKnown = isOwn(reply) || reply.outdated;
        return isKnown ? this.#current() : firstValueFrom(this.#askAgain('elsewhere'));
      }),
      finalize(() => {
        this.unsettled.next(undefined);
        end?.();
      }),
    );
  }

  /**
   * Someone is signed in, by whatever way. Under a held screen its `holder` judges whether that is its own
   * person. Whoever had acted for somebody there does so again first, and that switch ends here too.
   */
  async #enter(record: UserRecord, way?: Way): Promise<AuthUser> {
    // The token is stored first, since whoever hears of the new user may ask the server at once.
    await this.#keepToken(record.jwt);
    void this.#store.takeReturn();
    if (this.holder && untracked(this.held)) {
      return this.#expired ? new AuthUser(record) : this.holder.admit(record, way);
    }
    await this.setAuthUser(record);
    return this.#current();
  }

  async #keepToken(jwt: string | undefined): Promise<void> {
    const isNode = this.#config.getConfigValue('services') === 'node';
    if (jwt && isNode) await this.#store.setUnlessStored('jwt', jwt);
  }

  #loseSession(): void {
    if (untracked(this.held)) return;
    void this.#store.end();
    if (this.#current().userId >= 0 && this.#endSession(true)) {
      return void this.#store.removeTokens();
    }
    this.#quietUntil = Date.now() + QUIET_AFTER_LOSS_MS;
    this.unsetAuthUser();
    // The page is searched for a dialog, so that the dialog service stays out of the first load.
    if (this.#document.getElementById(LOGIN_DIALOG_ID)) return;
    void this.#goToSignIn();
  }

  /**
   * Another tab has signed out, or in as `signedInId`. Tabs share token and cookie, so this one would show
   * one person and speak for another: it leaves, or its changed form is held.
   */
  #followTab(signedInId: string | null | undefined): void {
    const { userId } = this.#current();
    const isOwn = signedInId === String(userId);
    const hadExpired = this.#expired;
    // The other tab's session has taken the place of the one for an expired password.
    if (signedInId) this.#expired = undefined;
    if (untracked(this.held)) {
      if (!isOwn) this.holder?.veil();
      const isBeside = untracked(this.loss) === 'beside';
      if (isOwn || isBeside) this.#askAgain(isBeside ? 'beside' : 'elsewhere').subscribe();
    } else if (userId >= 0 && (!isOwn || hadExpired) && !this.#endSession(false)) {
      // Whoever is signed in now may well be the same user, acting for someone.
      void this.leave(!signedInId);
    }
  }

  /** The server or another tab has taken the session. Gives whether the open screen is held. */
  #endSession(endedByServer: boolean): boolean {
    const isHeld = !!this.holder?.hold(endedByServer);
    const isNew = endedByServer && Date.now() - this.#unprovenSince < FIRST_MOMENTS_MS;
    this.#loss.set(isHeld ? 'held' : isNew ? 'refused' : 'ended');
    if (isHeld) this.#api.pause = firstValueFrom(this.holdEnded);
    return isHeld;
  }

  #endHold(isSameUser: boolean): void {
    if (!untracked(this.held)) return;
    this.#loss.set(isSameUser ? undefined : 'ended');
    if (isSameUser) this.heldUntil = Date.now();
    this.#holdEnded.next(isSameUser);
  }

  #forgetUser(): void {
    this.#expired = undefined;
    this.#unsaved.letGo();
    this.#user.replace(new AuthUser());
    this.#visit.passTo(-1);
    this.#endHold(false);
    // A failed search falls back on these, and would offer them to the next user.
    this.#users.set([]);
    this.#assessoriaUsers.set([]);
  }

  async #goToSignIn(): Promise<void> {
    const closing =
      this.#document.querySelector('mat-dialog-container') && this.#dialogs.closeAll();
    // At the start this replaces the first address, which would only lead to the sign-in page
    // again.
    const going = this.#router.navigateByUrl(this.getAuthOptionsVal('onLogoutUrl'), {
      replaceUrl: !this.#router.navigated,
    });
    await Promise.all([closing, going]);
  }

  // For hosts: nothing here calls these.

  getAuthUserVal<K extends keyof AuthUser>(field: K): AuthUser[K] {
    return this.#user.get()[field];
  }

  setUsersList(records: UserRecord[]): void {
    this.#users.set(records);
  }

  setAssessoriaUsersList(records: UserRecord[]): void {
    this.#assessoriaUsers.set(records);
  }
}
