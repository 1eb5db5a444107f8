import {
  Component,
  DestroyRef,
  inject,
  input,
  signal,
  viewChild,
  type ElementRef,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import type { MatDialogRef } from '@angular/material/dialog';
import { MatInputModule } from '@angular/material/input';
import { MatProgressSpinner } from '@angular/material/progress-spinner';
import { Router } from '@angular/router';
import { catchError, EMPTY, firstValueFrom } from 'rxjs';
import { InAppBrowser } from '@device/in-app-browser';
import { OpenUrlCallback } from '@device/open-url-callback';
import { ConfigService } from '../../config/config-service';
import { ownTexts } from '../../config/own-texts';
import { isOwn, UNREACHABLE_TEXTS, type ApiResponse } from '../../http/api-response';
import { flattenMessage } from '../../http/flatten-message';
import { HttpApiService } from '../../http/http-api-service';
import { isRecord } from '../../is-record';
import { injectLostRead } from '../../lost-read';
import { SESSION_ENDED, tellsLostSession } from '../../lost-session';
import { MessageBar } from '../../message-bar/message-bar';
import { nextTurn } from '../../next-turn';
import { injectAuthDialogs } from '../auth-dialogs';
import type { AuthOptions } from '../auth-options';
import { AuthService } from '../auth-service';
import { hasExpiredPassword, signedInBy } from '../auth-user';
import { SessionStore } from '../session-store';

export interface SignInProvider {
  key: string;
  label: string;
}

@Component({
  selector: 'kel-ng-auth-form',
  imports: [MatButton, MatInputModule, MatProgressSpinner, ReactiveFormsModule],
  templateUrl: './sign-in-form.html',
  styleUrl: './sign-in-form.scss',
})
export class KelNgAuthForm implements OnInit {
  protected readonly auth = inject(AuthService);
  readonly #api = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #bar = inject(MessageBar);
  readonly #router = inject(Router);
  readonly #session = inject(SessionStore);
  readonly #browser = inject(InAppBrowser);
  readonly #openUrl = inject(OpenUrlCallback);
  readonly #destroyRef = inject(DestroyRef);
  readonly #dialogs = injectAuthDialogs();
  readonly #retryProvidersIf = injectLostRead(() => this.getProviders());

  /** The dialog that contains this form, if any. */
  readonly dialogRef = input<MatDialogRef<unknown>>();

  // Doesn't use Angular's `FormBuilder`, which only this form would add to the first load.
  protected readonly form = new FormGroup({
    inputUsername: requiredText(),
    inputPassword: requiredText(),
  });
  protected readonly providers = signal<SignInProvider[]>([]);
  protected readonly signingIn = signal(false);
  protected readonly passwordField = viewChild.required<ElementRef<HTMLElement>>('password');
  protected readonly texts = ownTexts({
    pt: {
      signingIn: 'A entrar',
      expired: 'expirada',
      mismatch: (user: string, password: string) => `${user} e ${password} não correspondem`,
      sessionEnded: SESSION_ENDED.pt,
      sessionRefused:
        'Não foi possível manter a sessão. Permita os cookies no browser, ou avise os Recursos Humanos.',
      unreachable: UNREACHABLE_TEXTS.pt,
    },
    en: {
      signingIn: 'Signing in',
      expired: 'expired',
      mismatch: (user, password) => `${user} and ${password} do not match`,
      sessionEnded: SESSION_ENDED.en,
      sessionRefused:
        "We couldn't keep you signed in. Allow cookies in your browser, or tell Human Resources.",
      unreachable: UNREACHABLE_TEXTS.en,
    },
  });

  get options(): AuthOptions {
    return this.auth.getAuthOptions();
  }

  /** Why the user has to sign in again. */
  protected notice(): string | undefined {
    const { sessionRefused, sessionEnded } = this.texts();
    if (this.auth.held()) return this.auth.sessionHold?.texts().notice;
    return this.auth.loss() === 'refused' ? sessionRefused : sessionEnded;
  }

  ngOnInit(): void {
    this.getProviders();
    this.#config
      .configRecovered()
      .pipe(takeUntilDestroyed(this.#destroyRef))
      .subscribe(() => this.getProviders());
  }

  getProviders(): void {
    this.auth
      .getProviders()
      .pipe(
        catchError((failure: unknown) => {
          this.#retryProvidersIf(!isOwn(this.#api.handleError(failure)));
          return EMPTY;
        }),
        takeUntilDestroyed(this.#destroyRef),
      )
      .subscribe((providers) => {
        const enabled = Object.entries(providers ?? {}).filter(([, value]) => value?.enabled);
        this.providers.set(enabled.map(([key, value]) => ({ key, label: value?.label || key })));
        if (enabled.length && this.#config.isAppMobile()) {
          this.#openUrl.callback = (url) => this.#onOpenUrl(url);
        }
      });
  }

  async login(): Promise<void> {
    if (this.signingIn()) return;
    void this.#session.takeReturn();
    await this.#whileSigningIn(() => this.#signInByPassword());
  }

  async loginProvider(key: string): Promise<void> {
    this.signingIn.set(true);
    const isShown = await this.auth.loginProvider(key).finally(() => this.signingIn.set(false));
    if (!isShown) await this.#session.takeReturn();
  }

  /**
   * Lets a user change their expired password. Signs them out when the dialog closes, even after a
   * success, since the next user of the form may be another person.
   */
  async changePassDialog(owner?: string): Promise<void> {
    const dialog = await this.#dialogs.changePass(owner).catch(() => undefined);
    // Show the message after opening the dialog, or its backdrop would cover the message.
    if (!this.#isNode()) this.#warn(`${this.options.labelPassword} ${this.texts().expired}`);
    if (dialog) await firstValueFrom(dialog.afterClosed());
    await this.auth.endExpired();
  }

  /** Shows a spinner during the attempt. After a success it stays, until the form disappears. */
  async #whileSigningIn(attempt: () => Promise<boolean>): Promise<void> {
    this.signingIn.set(true);
    // Close the message of a refused attempt, or it would stay over the first screen.
    this.#bar.close();
    const dialog = this.dialogRef();
    if (dialog) dialog.disableClose = true;
    const isSignedIn = await attempt().catch(() => false);
    if (dialog) dialog.disableClose = this.auth.held();
    if (!isSignedIn) return this.signingIn.set(false);
    if (dialog) return dialog.close(true);
    // Replace this page in the history: "back" would only lead to the first screen again.
    const going = this.#router.navigateByUrl(this.options.onLoginUrl, { replaceUrl: true });
    // The portal's code may fail to load, or a guard may refuse.
    if (!(await going)) this.signingIn.set(false);
  }

  async #signInByPassword(): Promise<boolean> {
    const isConfigured = await this.#config.ensureLoaded();
    const { inputUsername, inputPassword } = this.form.getRawValue();
    const user = isConfigured
      ? await firstValueFrom(this.auth.login(inputUsername, inputPassword)).catch(() => undefined)
      : undefined;
    const reply = this.auth.getLoginReply();

    if (isConfigured && reply?.outdated) return false;
    if (!isConfigured || !reply || (!isOwn(reply) && signedInBy(reply) === undefined)) {
      this.#warn(this.texts().unreachable);
    } else if (reply.httpStatus === 403) {
      // A 403 mostly comes from a proxy or firewall, and says nothing about the password.
      this.#warn(reply.message);
    } else if (user && hasExpiredPassword(user)) {
      void this.changePassDialog(user.userCode);
    } else if (user && user.userId >= 0) {
      return true;
    } else if (user || isWordless(reply)) {
      this.#showRefusal(reply);
    }
    return false;
  }

  #showRefusal(reply: ApiResponse | undefined): void {
    for (const control of Object.values(this.form.controls)) control.setErrors({ invalid: true });
    this.form.markAllAsTouched();
    this.passwordField().nativeElement.focus();
    const { labelUsername, labelPassword } = this.options;
    // The message bar already shows a "node" server's own text for a refusal, but may leave that of
    // an error (-1) to this form.
    const isWorded = this.#isNode() && !isWordless(reply);
    if (!isWorded) this.#warn(this.texts().mismatch(labelUsername, labelPassword));
    else if (reply?.status === -1) this.#warn(reply.message);
  }

  /** Any link can open the app, so accept a session only after a click on a provider's button. */
  #onOpenUrl(url: string): void {
    nextTurn(async () => {
      const isExpected = await this.#session.takeReturn();
      if (isExpected) await this.#whileSigningIn(() => this.#signInBySession(sessionIn(url)));
    });
  }

  async #signInBySession(session: string): Promise<boolean> {
    void this.#browser.close();
    await this.#session.removeTokens();
    if (!session) return false;
    await this.#session.set('cookie', session);
    await firstValueFrom(this.auth.setCookies());
    return (await firstValueFrom(this.auth.enterProviderSession())).userId >= 0;
  }

  #isNode(): boolean {
    return this.#config.getConfigValue('services') === 'node';
  }

  #warn(message: unknown): void {
    this.#api.handleErrorMessage(message, {}, 0);
  }
}

const requiredText = () =>
  new FormControl('', { nonNullable: true, validators: Validators.required });

/** Whether a refusal has no text for the user. The technical "Missing authentication" isn't one. */
function isWordless(reply: ApiResponse | undefined): boolean {
  if (!reply || reply.status > 0) return false;
  const { httpStatus, message } = reply;
  return (
    httpStatus !== undefined || isRecord(message[0]) || tellsLostSession(flattenMessage(message))
  );
}

/** The session in a URL: the text after the first "=", or "" if that can't be read. */
function sessionIn(url: string): string {
  try {
    return decodeURIComponent(/=(.*)/s.exec(url)?.[1] ?? '').replace(/;$/, '');
  } catch {
    return '';
  }
}
