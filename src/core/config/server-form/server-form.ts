import { booleanAttribute, Component, inject, input, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatInputModule } from '@angular/material/input';
import { MatProgressSpinner } from '@angular/material/progress-spinner';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { DeviceStorage } from '@device/device-storage';
import { SessionStore } from '../../auth/session-store';
import { MessageBar } from '../../message-bar/message-bar';
import { ConfigService } from '../config-service';
import { ownTexts } from '../own-texts';

/** The configuration keys with the organisation's other server addresses, besides `server`. */
const SERVICE_ADDRESSES = ['api', 'xlsxApi', 'docxApi', 'internalServer', 'internalApi'];

/** The form for the server's address. Checks and stores it, and loads the configuration. */
@Component({
  selector: 'kel-ng-config',
  imports: [MatButton, MatInputModule, MatProgressSpinner, ReactiveFormsModule],
  templateUrl: './server-form.html',
  styleUrl: './server-form.scss',
})
export class KelNgConfig {
  readonly #config = inject(ConfigService);
  readonly #storage = inject(DeviceStorage);
  readonly #session = inject(SessionStore);
  readonly #bar = inject(MessageBar);
  readonly #router = inject(Router);

  /** Set this if the parent component has its own save button, which calls `saveServer`. */
  readonly noSubmitBtn = input(false, { transform: booleanAttribute });
  /** Emits when the user presses Enter while `noSubmitBtn` is set. */
  readonly saveRequest = output();

  readonly inputServer = new FormControl(this.#config.getConfigValue('server') ?? '', {
    nonNullable: true,
    validators: Validators.required,
  });
  readonly configForm = new FormGroup({ inputServer: this.inputServer });
  readonly saving = signal(false);
  protected readonly texts = ownTexts({
    pt: { checking: 'A verificar o servidor' },
    en: { checking: 'Checking the server' },
  });

  constructor() {
    this.#config
      .getConfigServerChange()
      .pipe(takeUntilDestroyed())
      .subscribe((server) => this.inputServer.setValue(server));
  }

  get options() {
    return this.#config.getConfigOptions();
  }

  isInputValid(controlName: string): boolean {
    return !!this.configForm.get(controlName)?.valid;
  }

  getErrorMessage(): string {
    if (this.inputServer.hasError('required')) return this.options.requiredServerMsg;
    return this.inputServer.getError('invalid') ?? '';
  }

  async saveServer(): Promise<void> {
    this.inputServer.markAsTouched();
    if (this.saving() || this.inputServer.hasError('required')) return;
    this.saving.set(true);
    try {
      const address = await firstValueFrom(this.#config.getServerStatus(this.inputServer.value));
      if (address) return await this.configServer(address);
      this.inputServer.setErrors({ invalid: this.options.updateServerMsg });
      this.#bar.showText(this.options.updateServerSnack);
    } catch {
      this.inputServer.setErrors({ invalid: this.options.invalidServerMsg });
    } finally {
      this.saving.set(false);
    }
  }

  async configServer(address: string): Promise<void> {
    const isAnother = address !== this.#config.getConfigValue('server');
    if (isAnother) await this.#forgetOrganisation();
    this.#config.setConfigValue('server', address);
    await this.#storage.set('server', address);
    if (await this.#config.loadConfigServer()) {
      await this.#router.navigate([this.options.onSaveUrl]);
    } else {
      // The new server's configuration hasn't loaded. Without `services`, the next sign-in tries
      // again.
      if (isAnother) this.#config.setConfigValue('services', undefined);
      this.inputServer.setErrors({ invalid: this.options.invalidServerMsg });
    }
  }

  protected submit(): void {
    if (this.noSubmitBtn()) this.saveRequest.emit();
    else void this.saveServer();
  }

  /** Removes the old server's session and addresses: new passwords must not be sent there. */
  async #forgetOrganisation(): Promise<void> {
    await this.#session.removeTokens();
    for (const key of SERVICE_ADDRESSES) this.#config.setConfigValue(key, undefined);
  }
}
