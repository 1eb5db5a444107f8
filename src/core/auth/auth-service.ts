import { HttpClient } from '@angular/common/http';
import { DOCUMENT, inject, Injectable, signal, untracked, type TemplateRef } from '@angular/core';
import { Router } from '@angular/router';
import { defer, map, mergeMap, of, Subject, tap, type Observable } from 'rxjs';
import { DeviceStorage } from '@device/device-storage';
import { InAppBrowser } from '@device/in-app-browser';
import { ConfigService } from '../config/config-service';
import { ownTexts } from '../config/own-texts';
import type { ApiResponse } from '../http/api-response';
import { HttpApiService } from '../http/http-api-service';
import { isRecord } from '../is-record';
import { Visit } from '../visit';
import {
  defaultAuthOptions,
  defaultChangePassOptions,
  defaultSuperOptions,
  sharedRecord,
  type AuthOptions,
  type ChangePassOptions,
  type SuperOptions,
} from './auth-options';
import { AuthUser, type AuthUserList, type UserRecord } from './auth-user';

export const LOGIN_DIALOG_ID = 'loginDialog';

/** How long after a lost session nobody asks the server, which would only report the loss again. */
const DISCONNECTED_FOR = 1000;
const DEFAULT_USER_ROWS = 15;

export type SignInProviders = Record<string, { enabled?: boolean; label?: string } | null>;

/** Knows who is signed in. Every getter reads a signal, so templates follow it. */
@Injectable({ providedIn: 'root' })
export class AuthService {
  readonly #api = inject(HttpApiService);
  readonly #http = inject(HttpClient);
  readonly #config = inject(ConfigService);
  readonly #storage = inject(DeviceStorage);
  readonly #browser = inject(InAppBrowser);
  readonly #browserTexts = ownTexts({
    pt: { missing: 'indisponível', unsupported: 'Funcionalidade não suportada' },
    en: { missing: 'is not available', unsupported: 'This feature is not supported' },
  });
  readonly #visit = inject(Visit);
  readonly #router = inject(Router);
  readonly #document = inject(DOCUMENT);

  readonly #user = sharedRecord(new AuthUser());
  readonly #authOptions = sharedRecord(defaultAuthOptions());
  readonly #superOptions = sharedRecord(defaultSuperOptions());
  readonly #changePassOptions = sharedRecord(defaultChangePassOptions());
  readonly #users = signal<AuthUserList>([]);
  readonly #assessoriaUsers = signal<AuthUserList>([]);
  readonly #menuTemplates = signal<TemplateRef<unknown>[]>([]);
  readonly #sessionEnded = signal(false);
  readonly #userChange = new Subject<AuthUser>();
  #loginReply?: ApiResponse;
  #disconnected = false;
  #reconnection?: ReturnType<typeof setTimeout>;

  /** True from the moment a signed-in user loses the session until the next sign-in. */
  readonly sessionEnded = this.#sessionEnded.asReadonly();

  /** Settles once the stored token of a kind that the configuration does not use is gone. */
  readonly tokensCleaned = this.#config.loadEnded.then(async () => {
    if (!this.#isNode()) await this.#storage.remove('jwt');
    if (!this.#config.isAppMobile()) await this.#storage.remove('cookie');
  });

  constructor() {
    if (this.#config.isAppMobile()) this.setAuthOptions({ onLogoutUrl: 'auth' });
    this.#api.getUnauthorizedObs().subscribe(() => this.#loseSession());
  }

  /** Fails when the reply holds a text in place of a user; so do the session check and the switches. */
  login(user: string, password: string): Observable<AuthUser> {
    return this.#api.post(this.#path('login'), { user, password }).pipe(
      tap((reply) => (this.#loginReply = reply)),
      mergeMap((reply) => this.#enter(reply)),
    );
  }

  /** What the server answered to the last `login`: the signed-out user alone does not say why. */
  getLoginReply(): ApiResponse | undefined {
    return this.#loginReply;
  }

  checkSession(): Observable<AuthUser> {
    return defer(() =>
      this.#disconnected || this.#current().userId >= 0
        ? of(this.#current())
        : this.#api.get(this.#path('login')).pipe(mergeMap((reply) => this.#enter(reply))),
    );
  }

  isAuthenticated(): Observable<boolean> {
    return this.checkSession().pipe(map((user) => user.userId >= 0));
  }

  logout(): Observable<AuthUser> {
    return this.#api.post(this.#path('logout'), {}).pipe(
      map(() => {
        this.unsetAuthUser();
        this.#sessionEnded.set(false);
        return this.#current();
      }),
    );
  }

  /** Has the server open its session from the stored value of a provider sign-in. */
  setCookies(): Observable<ApiResponse> {
    return this.#api.post(this.#path('stateCookies'), {});
  }

  getActiveUsers(search: string): Observable<AuthUserList> {
    return this.#searchUsers('users', search).pipe(
      tap((records) => records && this.setUsersList(records)),
      map(() => this.getUsersList()),
    );
  }

  getAssessoriaUsers(search: string): Observable<AuthUserList> {
    return this.#searchUsers('assessoria/users', search).pipe(
      tap((records) => records && this.setAssessoriaUsersList(records)),
      map(() => this.getAssessoriaUsersList()),
    );
  }

  /** Acts as a picked user; given the signed-in user while acting, returns to the real one. */
  superUser(user: AuthUser): Observable<AuthUser> {
    const superUserId = String(Number(user.superId) || user.userId);
    return this.#switchIdentity(this.#api.post(this.#path('superUser'), { superUserId }));
  }

  assessoriar(user: AuthUser, exit: boolean): Observable<AuthUser> {
    const body = { loginId: String(user.userId), exit };
    return this.#switchIdentity(this.#api.put(this.#path('assessoria/user'), body));
  }

  /** Shows the server's answer, and yields its status. */
  changePass(oldPass: string, newPass: string, checkPass: string): Observable<number> {
    const url = this.#path('changePass');
    const data = { codigo: this.#current().userCode, oldPass, newPass, checkPass };
    return this.#api.put(url, data).pipe(
      map(({ status, message }) => {
        if (status > 0) this.#api.handleSuccessMessage(message[0]);
        // The answer is shown as a warning: an error may only have been reported, and the user
        // needs the reason.
        else this.#api.handleErrorMessage(message, { url, method: 'PUT' }, 0);
        return status;
      }),
    );
  }

  /** The providers are read with the plain HTTP client, so that a failure shows no message. */
  getProviders(): Observable<SignInProviders | undefined> {
    const address = this.#providerAddress('providers');
    if (!address.includes('://')) return of(undefined);
    return this.#http
      .get<Partial<ApiResponse<SignInProviders>> | null>(address)
      .pipe(map((reply) => (Number(reply?.status) > 0 ? reply?.message?.[0] : undefined)));
  }

  /** Leaves for an identity provider. False when the phone could not show its page. */
  async loginProvider(key: string): Promise<boolean> {
    const address = this.#providerAddress(encodeURIComponent(key));
    if (!this.#config.isAppMobile()) {
      this.#document.location.assign(address);
      return true;
    }
    const warning = await this.#browser.open(`${address}?mobile=1`).then(
      (outcome) =>
        ({
          shown: undefined,
          missing: `${this.#browser.name} ${this.#browserTexts().missing}`,
          unsupported: this.#browserTexts().unsupported,
        })[outcome],
      (error: unknown) => error,
    );
    if (warning) this.#api.handleErrorMessage(warning, {}, 0);
    return !warning;
  }

  /** The same object through every switch of identity; a sign-out makes a new one. */
  getAuthUser(): AuthUser {
    return this.#user.get();
  }

  getAuthUserVal<K extends keyof AuthUser>(field: K): AuthUser[K] {
    return this.#user.get()[field];
  }

  /** Emits on sign-in and on a change of identity, not on sign-out. */
  getAuthUserChange(): Observable<AuthUser> {
    return this.#userChange.asObservable();
  }

  /** The user changes at once; the promise tells when later requests will carry the token. */
  setAuthUser(reply: unknown): Promise<void> {
    if (!isRecord(reply)) throw new Error('The reply holds no user');
    const record = this.#withPhotoAddress(reply);
    const formerId = this.#current().userId;
    const isNobody = Number(record.userId) < 0;
    if (isNobody) this.#user.replace(new AuthUser(record));
    else this.#user.merge(record);

    const user = this.#current();
    if (user.userId >= 0) this.#sessionEnded.set(false);
    this.#visit.passTo(Number(user.userId));
    if (isNobody || user.userId !== formerId) this.#userChange.next(user);
    return this.#keepToken(record.jwt);
  }

  unsetAuthUser(): void {
    this.#user.replace(new AuthUser());
    this.#visit.passTo(-1);
    // A failed search falls back on these, and would offer them to the next user.
    this.#users.set([]);
    this.#assessoriaUsers.set([]);
    void this.#storage.remove('jwt');
    void this.#storage.remove('cookie');
    if (!this.#disconnected) return;
    clearTimeout(this.#reconnection);
    this.#reconnection = setTimeout(() => (this.#disconnected = false), DISCONNECTED_FOR);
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

  getUsersList(): AuthUserList {
    return this.#users();
  }

  setUsersList(records: UserRecord[]): void {
    this.#users.set(this.#toUsers(records));
  }

  getAssessoriaUsersList(): AuthUserList {
    return this.#assessoriaUsers();
  }

  setAssessoriaUsersList(records: UserRecord[]): void {
    this.#assessoriaUsers.set(this.#toUsers(records));
  }

  getAuthOptions(): AuthOptions {
    return this.#authOptions.get();
  }

  getAuthOptionsVal<K extends keyof AuthOptions>(field: K): AuthOptions[K] {
    return this.#authOptions.get()[field];
  }

  /** Each given field replaces the current one, an empty one too; so with the other two records. */
  setAuthOptions(options: Partial<AuthOptions>): void {
    this.#authOptions.merge(options);
  }

  getSuperOptions(): SuperOptions {
    return this.#superOptions.get();
  }

  getSuperOptionsVal<K extends keyof SuperOptions>(field: K): SuperOptions[K] {
    return this.#superOptions.get()[field];
  }

  setSuperOptions(options: Partial<SuperOptions>): void {
    this.#superOptions.merge(options);
  }

  getChangePassOptions(): ChangePassOptions {
    return this.#changePassOptions.get();
  }

  getChangePassOptionsVal<K extends keyof ChangePassOptions>(field: K): ChangePassOptions[K] {
    return this.#changePassOptions.get()[field];
  }

  setChangePassOptions(options: Partial<ChangePassOptions>): void {
    this.#changePassOptions.merge(options);
  }

  /** The application's own entries of the user menu and the profile page. */
  getMenuTemplates(): TemplateRef<unknown>[] {
    return this.#menuTemplates();
  }

  setMenuTemplates(templates: TemplateRef<unknown>[]): void {
    this.#menuTemplates.set(templates);
  }

  #current(): AuthUser {
    return untracked(this.#user.get);
  }

  #isNode(): boolean {
    return this.#config.getConfigValue('services') === 'node';
  }

  #path(operation: string): string {
    return this.#config.restPath(`auth/{client}/{source}/${operation}`);
  }

  #providerAddress(segment: string): string {
    const { server, api, client = '' } = this.#config.getConfig();
    return `${(this.#isNode() ? server : api) ?? ''}auth/${segment}/${client.toLowerCase()}`;
  }

  async #enter({ status, message: [record] }: ApiResponse): Promise<AuthUser> {
    if (status < 0) {
      this.unsetAuthUser();
    } else {
      // The token is stored first, since whoever hears of the new user may ask the server at once.
      if (isRecord(record)) await this.#keepToken((record as UserRecord).jwt);
      await this.setAuthUser(record);
    }
    return this.#current();
  }

  #switchIdentity(call: Observable<ApiResponse>): Observable<AuthUser> {
    return call.pipe(
      mergeMap((reply) => (reply.status > 0 ? this.#enter(reply) : of(this.#current()))),
    );
  }

  #searchUsers(operation: string, search: string): Observable<UserRecord[] | undefined> {
    const nRecords = this.#config.getConfigValue('usersACLimit') || DEFAULT_USER_ROWS;
    return this.#api.get(this.#path(operation), { search, nRecords }).pipe(
      map(({ status, message: [rows] }) => {
        if (status <= 0) return undefined;
        return Array.isArray(rows) ? rows.filter(isRecord) : [];
      }),
    );
  }

  #toUsers(records: UserRecord[]): AuthUserList {
    return records.map((record) => new AuthUser(this.#withPhotoAddress(record)));
  }

  #withPhotoAddress(record: UserRecord): UserRecord {
    return {
      ...record,
      photoUrl: record.photoUrl ? this.#api.getHttpServer() + record.photoUrl : '',
    };
  }

  async #keepToken(jwt: string | undefined): Promise<void> {
    if (!jwt || !this.#isNode() || (await this.#storage.get('jwt'))) return;
    await this.#storage.set('jwt', jwt);
  }

  #loseSession(): void {
    if (this.#current().userId >= 0) this.#sessionEnded.set(true);
    this.#disconnected = true;
    this.unsetAuthUser();
    // The page is searched for a dialog, so that the dialog service stays out of the first load.
    if (this.#document.getElementById(LOGIN_DIALOG_ID)) return;
    void this.#router.navigateByUrl(this.getAuthOptionsVal('onLogoutUrl'));
  }
}
