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
import { MessageBar } from '../message-bar/message-bar';
import { UnsavedForms } from '../unsaved-forms';
import { UserSession } from '../user-session';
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
/**
 * If the session is lost this soon after a sign-in, and no reply has proved that it works, the
 * browser has probably refused its cookie.
 */
const FIRST_MOMENTS_MS = 10_000;

/**
 * How the last user lost their session:
 * - `ended`: it's over.
 * - `refused`: it never began, since the browser refused the server's cookie.
 * - `held`: the open screen stays, and waits until its user has signed in again.
 * - `beside`: like `held`, while an identity provider's page is open in another tab.
 *
 * `docs/architecture.md` shows what leads from one to the next.
 */
type Loss = 'ended' | 'refused' | 'held' | 'beside';

/**
 * Knows who is signed in. The getters for users and options read signals, so templates update by
 * themselves.
 */
@Injectable({ providedIn: 'root' })
export class AuthService extends AuthScreenOptions {
  readonly #api = inject(HttpApiService);
  readonly #unconfirmed = ownTexts(UNCONFIRMED_TEXTS);
  readonly #config = inject(ConfigService);
  readonly #store = inject(SessionStore);
  readonly #signOut = inject(OwedSignOut);
  readonly #dialogs = injectAuthDialogs();
  readonly #providers = inject(IdentityProviders);
  readonly #userSession = inject(UserSession);
  readonly #unsaved = inject(UnsavedForms);
  readonly #router = inject(Router);
  readonly #document = inject(DOCUMENT);
  readonly #bar = inject(MessageBar);

  readonly #user = sharedRecord(new AuthUser());
  readonly #users = injectUserList('users');
  readonly #assessoriaUsers = injectUserList('assessoria/users');
  readonly #loss = signal<Loss | undefined>(undefined);
  readonly #userChange = new Subject<AuthUser>();
  readonly #holdEnded = new Subject<boolean>();
  #loginReply?: ApiResponse;
  /** A user whose password has expired. They aren't signed in, and may only change it. */
  #expired?: UserRecord;
  /** Until this time the session isn't checked: the server would only report its loss again. */
  #quietUntil = 0;
  /** When the user signed in. `-Infinity` once a reply has proved that the session works. */
  #unprovenSince = -Infinity;

  /** Set from the moment a signed-in user loses the session until the next sign-in. */
  readonly loss = this.#loss.asReadonly();
  /**
   * Keeps the open screen for its user when the session is lost. Unset until the portal or a form
   * has loaded its code.
   */
  sessionHold?: SessionHold;
  /**
   * True while the open screen outlives its session, until its user signs in again or gives up, or
   * another user signs in over it. Meanwhile nobody is signed in, though `getAuthUser` still
   * returns the screen's user. All requests wait, except those of the sign-in.
   */
  readonly held = computed(() => ['held', 'beside'].includes(this.#loss() ?? ''));
  /** Emits when `held` ends: `true` if the same user has signed in again. */
  readonly holdEnded = this.#holdEnded.asObservable();
  /** When `held` last ended because its user signed in again. */
  heldUntil = -Infinity;

  /**
   * Set while it isn't known who is signed in: the server is changing that, or hasn't said it yet.
   * The page is covered meanwhile, so that nobody can type.
   */
  readonly unsettled = new BehaviorSubject<Unsettled | undefined>(undefined);
  readonly #check = injectSessionCheck((reason) => this.unsettled.next(reason));
  readonly checkSessionAgain = this.#check.tryAgain;

  /** Resolves when the stored tokens that this build doesn't use have been removed. */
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
   * Signs in. A failure leaves the current session open, since another tab may be using it. As in
   * `checkSession`, it either errors or emits a user whose `userId` is below 0. An expired password
   * is no failure: check `hasExpiredPassword` too.
   */
  login(user: string, password: string): Observable<AuthUser> {
    return defer(async () => {
      const server = this.#store.server();
      const context = new HttpContext().set(WITHOUT_TOKEN, true);
      // Phone keyboards add a space after a word that they complete.
      const body = { user: user.trim(), password };
      const send = () => this.#api.post(this.#path('login'), body, { context, heavy: false });
      let reply = (await this.#signOut.settle()) ? await firstValueFrom(send()) : OUTDATED;
      // Even if the reply is outdated or lost, the server may have opened a session by a cookie.
      let isLost = reply.outdated
        ? server !== this.#store.server() || this.#current().userId < 0
        : !isOwn(reply) && signedInBy(reply) === undefined;
      // The id of a user whom another tab has signed in, else -1.
      const elsewhere = Number((await this.#store.get('user'))?.trim() || -1);
      if (isLost && !reply.outdated && elsewhere >= 0) {
        // The open session is either that tab's, or the one of this sign-in. It's in use either
        // way, so no sign-out is owed.
        isLost = false;
        const now = await this.#check.askPlainly();
        if (Number(signedInBy(now)?.userId ?? elsewhere) !== elsewhere) reply = now;
      }
      this.#loginReply = reply;
      if (isLost) await this.#signOut.owe(server);
      const record = userIn(reply);
      const expired = expiredIn(reply);
      // If the password has expired, the server may not have opened a new session. Another tab's
      // session may then still be open, so leave it as it is.
      if (!record && (!expired || elsewhere >= 0)) return new AuthUser(expired);
      await this.#store.removeTokens();
      this.#expired = expired;
      await this.#signOut.forget();
      // Without this, a reload could let the user in with the expired password.
      if (expired) await this.#signOut.owe(server, OWED_LATER);
      this.#unprovenSince = Date.now();
      if (record) return this.#enter(record);
      await this.#keepToken(expired?.jwt);
      return new AuthUser(expired);
    });
  }

  /** The server's reply to the last `login`, which contains the reason for a refusal. */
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

  /** Signs out on the device at once, without waiting for the server's reply. */
  logout(): Observable<AuthUser> {
    return defer(() => {
      void this.#signOut.owe();
      void this.#signOut.send();
      void this.#store.takeReturn();
      this.checkSessionAgain();
      this.#expired = undefined;
      // The open screen still waits for its user to sign in again. This sign-out has ended a newer
      // session, mostly one that only served to change an expired password.
      if (untracked(this.held)) return of(new AuthUser());
      this.unsetAuthUser();
      this.#loss.set(undefined);
      return of(this.#current());
    });
  }

  /** Signs out a user whose password has expired, unless somebody has signed in since. */
  async endExpired(): Promise<void> {
    if (this.#expired) await firstValueFrom(this.logout());
  }

  /** Makes the server open a session from the token of an identity provider's sign-in. */
  setCookies(): Observable<ApiResponse> {
    return this.#api.post(this.#path('stateCookies'), {}, { heavy: false });
  }

  /**
   * Checks the session after an identity provider's sign-in. Unlike `checkSession`, asks the server
   * even while `held` is true, or right after a lost session.
   */
  enterProviderSession(): Observable<AuthUser> {
    return this.#askForSession('beside');
  }

  getActiveUsers(search: string): Observable<AuthUserList> {
    return this.#users.search(search);
  }

  getAssessoriaUsers(search: string): Observable<AuthUserList> {
    return this.#assessoriaUsers.search(search);
  }

  /** Starts to act as the given user. To return to the real user, pass the current one. */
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

  /**
   * Shows the server's reply and emits its status. `codigo` is the employee number of the
   * password's owner.
   */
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
        // A reply without an envelope doesn't confirm the change.
        const { status, message } = reply.withoutEnvelope
          ? { status: 0, message: [this.#unconfirmed()] }
          : reply;
        if (status > 0) this.#api.handleSuccessMessage(message[0]);
        // Status 0 makes it a warning, so that it shows. An error might only go to the error
        // report.
        else this.#api.handleErrorMessage(message, { url, method: 'PUT' }, 0);
        return status;
      }),
    );
  }

  getProviders(): Observable<SignInProviders | undefined> {
    return this.#providers.read();
  }

  /**
   * Goes to an identity provider's page. This opens in another tab if the screen is held with
   * something unsaved. Resolves to `false` if it can't be shown.
   */
  async loginProvider(key: string): Promise<boolean> {
    if (!(await this.#signOut.settle()) || !(await this.#signOut.checkEnded())) return false;
    await this.#store.removeTokens();
    // This fails if the device's storage is full. The user can still go to the provider's page.
    await this.#store.expectReturn().catch(() => {});
    const isHeld = untracked(this.held) && !this.sessionHold?.hasNothingUnsaved;
    if (isHeld) this.#loss.set('beside');
    return this.#providers.open(key, isHeld);
  }

  /** A switch of identity changes this object's fields. A sign-out creates a new object. */
  getAuthUser(): AuthUser {
    return this.#user.get();
  }

  /** Emits on sign-in and on a change of identity, not on sign-out. */
  getAuthUserChange(): Observable<AuthUser> {
    return this.#userChange.asObservable();
  }

  /** Changes the user at once. The promise resolves when new requests will contain the token. */
  setAuthUser(reply: unknown): Promise<void> {
    if (!isRecord(reply)) throw new Error('The reply holds no user');
    const record = withPhotoAddress(reply, this.#api.getHttpServer());
    const formerId = this.#current().userId;
    const isNobody = Number(record.userId) < 0;
    if (isNobody) this.#user.replace(new AuthUser(record));
    else this.#user.merge(record.userId === formerId ? record : { ...NO_RIGHTS, ...record });

    const user = this.#current();
    if (user.userId >= 0 && !untracked(this.held)) this.#loss.set(undefined);
    this.#userSession.passTo(Number(user.userId));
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

  /** Changes fields of the signed-in user. Screens update, but `getAuthUserChange` doesn't emit. */
  updateAuthUser(fields: Partial<AuthUser>): void {
    this.#user.merge(fields);
  }

  setAuthUserInfo(info: string): void {
    this.updateAuthUser({ info });
  }

  setAuthUserSuper(): void {
    this.updateAuthUser({ hasSuperAccess: true });
  }

  /** Call this after a reply that proves that the user has a session. */
  confirmSession(): void {
    this.#unprovenSince = -Infinity;
  }

  /** `SessionHold` calls this when the held screen's own user has signed in again. */
  async goOn(record: UserRecord): Promise<AuthUser> {
    await this.setAuthUser({ ...record, userId: this.#current().userId });
    this.#endHold(true);
    return this.#current();
  }

  /**
   * Closes all dialogs and goes to the sign-in page. Doesn't sign out on the server, and keeps the
   * token. If `isOver`, the sign-in page doesn't check the session: the caller already knows
   * whether anybody is signed in.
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
   * Checks the session when it's unclear who is signed in. Ignores an error: `#loseSession` has
   * already handled a lost session, and the user has already seen why a switch of identity failed.
   */
  #askAgain(way: Way): Observable<AuthUser> {
    return this.#askForSession(way).pipe(catchError(() => of(this.#current())));
  }

  /** Checks the session. The user stays signed in until the HR server itself denies that. */
  #askForSession(way?: Way): Observable<AuthUser> {
    return this.#check.ask().pipe(
      mergeMap(async (reply) => {
        const record = reply.outdated ? undefined : userIn(reply);
        if (record) return this.#enter(record, way);
        if (untracked(this.held)) return new AuthUser();
        if (reply.outdated) return this.#current();
        // An error may come from a gateway, or from a server without its database, while the
        // session is still open. So sign out, or somebody else could get into that session.
        const mayLive = reply.status < 0 && (await this.#store.endedSignedIn());
        if (mayLive) return firstValueFrom(this.logout());
        void this.#store.end();
        this.unsetAuthUser();
        return this.#current();
      }),
      finalize(() => this.unsettled.next(undefined)),
    );
  }

  /** Completes without a value if the user chooses to stay with an unsaved form. */
  #switchIdentity(call: Observable<ApiResponse>): Observable<AuthUser> {
    return defer(async () => untracked(this.held) || this.#unsaved.mayLeave()).pipe(
      mergeMap((mayLeave) => (mayLeave ? this.#settle(call) : EMPTY)),
    );
  }

  /**
   * Sends the switch of identity. Until it ends, all requests wait, except those of the sign-in.
   * Otherwise, the server could still run them as the former user.
   */
  #settle(call: Observable<ApiResponse>): Observable<AuthUser> {
    let end: (() => void) | undefined;
    if (!untracked(this.held)) this.#api.pause = new Promise<void>((resolve) => (end = resolve));
    this.unsettled.next('switching');
    // If the page reloads now, the reply is lost. So the device remembers the switch, and the next
    // session check waits for its end. If the storage is full, go on without that.
    const remembered = this.#store.set('switch', `${this.#current().userId} ${Date.now()}`);
    return from(remembered.catch(() => {})).pipe(
      mergeMap(() => call),
      mergeMap(async (reply) => {
        // Without a reply, the page may just be closing: then the next session check needs the
        // entry.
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
   * Handles every successful sign-in and switch of identity. If a screen is held, `sessionHold`
   * decides whether this is the screen's own user.
   */
  async #enter(record: UserRecord, way?: Way): Promise<AuthUser> {
    this.#api.isSessionInDoubt = false;
    // Store the token first: screens may send requests as soon as the user changes.
    await this.#keepToken(record.jwt);
    void this.#store.takeReturn();
    if (this.sessionHold && untracked(this.held)) {
      return this.#expired ? new AuthUser(record) : this.sessionHold.admit(record, way);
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
    // Search the page for the dialog: asking the dialog service would add its code to the first
    // load.
    if (this.#document.getElementById(LOGIN_DIALOG_ID)) return;
    void this.#goToSignIn();
  }

  /**
   * Another tab has signed out, or signed in the user `signedInId`. Tabs share token and cookie, so
   * this tab could show one user's data, and send requests as another. Therefore, unless it's the
   * same user, it goes to the sign-in page, or holds the screen if something is unsaved.
   */
  #followTab(signedInId: string | null | undefined): void {
    const { userId } = this.#current();
    const isOwn = signedInId === String(userId);
    const hadExpired = this.#expired;
    // The next user must not see a message that waits for this tab's user to return.
    if (!isOwn) this.#bar.close();
    // The other tab's sign-in has replaced the session that only allowed changing an expired
    // password.
    if (signedInId) this.#expired = undefined;
    if (untracked(this.held)) {
      if (!isOwn) this.sessionHold?.veil();
      const isBeside = untracked(this.loss) === 'beside';
      if (isOwn || isBeside) this.#askAgain(isBeside ? 'beside' : 'elsewhere').subscribe();
    } else if (userId >= 0 && (!isOwn || hadExpired) && !this.#endSession(false)) {
      // If somebody is signed in, the sign-in page must check the session: it may be the same user,
      // who now acts for another.
      void this.leave(!signedInId);
    }
  }

  /** The server or another tab has ended the session. Returns whether the open screen is held. */
  #endSession(endedByServer: boolean): boolean {
    const isHeld = !!this.sessionHold?.hold(endedByServer);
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
    this.#unsaved.removeAll();
    this.#user.replace(new AuthUser());
    this.#userSession.passTo(-1);
    this.#endHold(false);
    // A failed search shows the last lists again, so the next user must not find this user's.
    this.#users.set([]);
    this.#assessoriaUsers.set([]);
  }

  async #goToSignIn(): Promise<void> {
    const closing =
      this.#document.querySelector('mat-dialog-container') && this.#dialogs.closeAll();
    // At start-up, replace the first URL in the history: "back" would only lead to the sign-in page
    // again.
    const going = this.#router.navigateByUrl(this.getAuthOptionsVal('onLogoutUrl'), {
      replaceUrl: !this.#router.navigated,
    });
    await Promise.all([closing, going]);
  }

  getAuthUserVal<K extends keyof AuthUser>(field: K): AuthUser[K] {
    return this.#user.get()[field];
  }

  // Public API: organisations' own screens use these.

  setUsersList(records: UserRecord[]): void {
    this.#users.set(records);
  }

  setAssessoriaUsersList(records: UserRecord[]): void {
    this.#assessoriaUsers.set(records);
  }
}
