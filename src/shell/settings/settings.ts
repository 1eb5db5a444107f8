import {
  Component,
  computed,
  ElementRef,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatSelectModule } from '@angular/material/select';
import { RouterLink } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { holdWhileUnsaved } from '@core/auth/session-hold';
import { BuiltInLocales } from '@core/config/built-in-locales';
import { ConfigService } from '@core/config/config-service';
import { KelNgConfig } from '@core/config/server-form/server-form';
import { injectDialog } from '@core/inject-dialog';
import { KelNgUiQrScanner } from '@framework/files/qr-scanner/qr-scanner';
import { ViewBase } from '@framework/screens/bases/view-base';
import { ConfirmDialogComponent } from '@framework/screens/dialogs/confirm-dialog';
import type { ConfirmDialogData, DialogResult } from '@framework/screens/dialogs/dialog-data';
import { LeaveQuestion } from '@framework/screens/dialogs/leave-question';
import { LoadState } from '@framework/screens/load-state';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { APP_VERSION } from '../app-version';

const QUESTION_ID = 'confirmServerChange';

/**
 * The settings screen. In the phone app the user types or scans the server's address here. Once
 * signed in, they can also choose the language.
 */
@Component({
  selector: 'app-config',
  imports: [
    KelNgConfig,
    KelNgUiQrScanner,
    LoadState,
    MatButtonModule,
    MatIcon,
    MatSelectModule,
    ReactiveFormsModule,
    RouterLink,
  ],
  templateUrl: './settings.html',
  styleUrl: './settings.scss',
})
export class AppConfig extends ViewBase {
  readonly #config = inject(ConfigService);
  readonly #auth = inject(AuthService);
  readonly #dialogs = injectDialog();

  readonly version = APP_VERSION;
  /** Only in the phone app: a browser takes the server from the page's configuration file. */
  protected readonly choosesServer = this.#config.isAppMobile();
  readonly availableLocales = BuiltInLocales;
  readonly authenticated = signal(false);
  /**
   * Stays true while the user tries again, so that a spinner shows. During the first load there's
   * no spinner, since it would only flash.
   */
  protected readonly hasFailed = linkedSignal<boolean, boolean>({
    source: this.error,
    computation: (isFailed, former) => isFailed || !!former?.value,
  });
  readonly localeController = new FormControl('', {
    nonNullable: true,
    validators: Validators.required,
  });

  readonly form = viewChild(KelNgConfig);
  readonly config = viewChild('config', { read: ElementRef });
  readonly fab = viewChild('fab', { read: ElementRef });
  /** The elements that the scanner hides while the camera shows. */
  readonly elementsRef = computed(() => [this.config(), this.fab()].filter((ref) => !!ref));

  constructor() {
    super();
    this.viewName.set(this.#config.getEnv().appName);
    inject(LeaveQuestion);
    holdWhileUnsaved({
      isUnsaved: () => this.#isChanged(),
      submitting: () => !!this.form()?.saving(),
    });
  }

  override setConfigurations(): void {
    const required = KelNgValidatorsService.getValidatorErrorMessage('required');
    this.#config.setConfigOptions({
      formTitle: this.labelText('configuracoes'),
      labelServer: this.labelText('servidor'),
      // If the app opens with this screen, the validation messages may not have loaded yet.
      ...(required && { requiredServerMsg: required }),
      invalidServerMsg: this.labelText('servidorInvalido'),
      updateServerMsg: this.labelText('servidorDesatMsg'),
      updateServerSnack: this.labelText('servidorDesatInfo'),
    });
    this.authenticated.set(this.#auth.getAuthUser().userId >= 0);
    this.localeController.reset(this.#config.getLanguage());
    super.setConfigurations();
  }

  showFunction(code: string): string {
    return this.labelText(code);
  }

  imagenScan(text: string): void {
    const field = this.form()?.inputServer;
    if (!text || !field) return;
    field.setValue(text);
    field.markAsTouched();
    field.markAsDirty();
  }

  isFormInvalid(): boolean {
    const controls = [this.form()?.inputServer, this.localeController];
    return !controls.some((c) => c?.dirty) || controls.some((c) => c?.invalid);
  }

  async submit(): Promise<void> {
    const form = this.form();
    if (form?.saving()) return;
    if (!this.authenticated() || form?.inputServer.hasError('required')) await this.submitServer();
    else if (form?.inputServer.dirty) await this.#changeServer(form);
    else if (this.localeController.dirty) this.submitLocale();
  }

  async submitServer(): Promise<void> {
    await this.form()?.saveServer();
  }

  /** Dates and the portal then switch language by themselves. */
  submitLocale(): void {
    this.#config.setConfigValue('locale', this.localeController.value);
  }

  #isChanged(): boolean {
    const { dirty, value } = this.form()?.inputServer ?? {};
    const isOther = dirty && value !== this.#config.getConfigValue('server');
    const locale = this.localeController;
    return isOther || (locale.dirty && locale.value !== this.#config.getLanguage());
  }

  async #changeServer(form: KelNgConfig): Promise<void> {
    if (!(await this.#confirmServerChange())) return;
    form.saving.set(true);
    const { client, instSigla } = this.#config.getConfig();
    const check = this.#config.getServerStatus(form.inputServer.value);
    if (await firstValueFrom(check).catch(() => undefined)) {
      // The check has set the new organisation's code, but the sign-out needs the old one.
      this.#config.setConfigValue('client', client);
      this.#config.setConfigValue('instSigla', instSigla);
      await firstValueFrom(this.#auth.logout());
    }
    form.saving.set(false);
    await form.saveServer();
  }

  async #confirmServerChange(): Promise<boolean> {
    if (this.#dialogs.isOpen(QUESTION_ID)) return false;
    const data: ConfirmDialogData = {
      title: this.getLabel('alterarServidorTitulo'),
      message: this.getLabel('alterarServidorMsg'),
    };
    const question = this.#dialogs.open<unknown, DialogResult>(ConfirmDialogComponent, {
      id: QUESTION_ID,
      data,
    });
    return (await firstValueFrom(question.afterClosed()))?.status === 1;
  }
}
