import { UpperCasePipe } from '@angular/common';
import { Component, inject, input, signal, type OnInit } from '@angular/core';
import { FormControl, FormRecord, ReactiveFormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatChip, MatChipSet } from '@angular/material/chips';
import { MatIcon } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { MatTooltip } from '@angular/material/tooltip';
import { finalize, type Observable } from 'rxjs';
import { holdWhileUnsaved } from '../../auth/session-hold';
import { isRecord } from '../../is-record';
import { MessageBar } from '../../message-bar/message-bar';
import { KelNgUiPreloader } from '../../preloader/preloader';
import { ConfigService } from '../config-service';
import type { AppConfigs, ConfigValues } from '../config-values';
import { ownTexts } from '../own-texts';

// Public API: organisations' own screens use these.

const LARGEST_LOGO = 2 * 1024 * 1024;
/** Keys that can't be edited, since the client sets them itself. */
const FIXED_KEYS = ['server', 'services', 'mobile', 'client', 'env'];

interface Entry {
  key: string;
  control: FormControl<unknown>;
  type: string;
}

/** Edits one app's client UI configuration on the server. */
@Component({
  selector: 'kel-ng-config-json',
  imports: [
    KelNgUiPreloader,
    MatButtonModule,
    MatChip,
    MatChipSet,
    MatIcon,
    MatInputModule,
    MatSlideToggle,
    MatTooltip,
    ReactiveFormsModule,
    UpperCasePipe,
  ],
  templateUrl: './config-editor.html',
  styleUrl: './config-editor.scss',
})
export class KelNgConfigJson implements OnInit {
  readonly #config = inject(ConfigService);
  readonly #bar = inject(MessageBar);

  /** All apps' configurations. The editor writes that of `app` back into this object. */
  readonly apps = input.required<AppConfigs>();
  readonly app = input.required<string>();

  readonly loaded = signal(false);
  readonly filePreview = signal('');
  json: ConfigValues = {};
  noJson = false;
  form = new FormRecord<FormControl<unknown>>({});
  formControls: Entry[] = [];
  formBooleanControls: Entry[] = [];
  protected readonly texts = ownTexts({
    pt: {
      none: 'Não existe configuração criada para esta aplicação',
      create: 'GERAR JSON',
      sync: 'Sincronizar com Template',
      notPng: 'Introduza um ficheiro com a extensão correcta (.png)',
      tooLarge: 'O tamanho do ficheiro é superior ao suportado (2 MB)',
      save: 'Gravar',
      upload: 'Escolher o logótipo',
    },
    en: {
      none: 'This application has no configuration yet',
      create: 'CREATE JSON',
      sync: 'Synchronise with the template',
      notPng: 'Choose a file with the right extension (.png)',
      tooLarge: 'The file is larger than allowed (2 MB)',
      save: 'Save',
      upload: 'Choose the logo',
    },
  });

  constructor() {
    holdWhileUnsaved({ isUnsaved: () => this.form.dirty, submitting: () => !this.loaded() });
  }

  ngOnInit(): void {
    const json = this.apps()[this.app()];
    if (json && Object.keys(json).length) return this.#edit(json);
    this.noJson = true;
    this.json = this.#withOurServer({});
    this.loaded.set(true);
  }

  isFormInvalid(): boolean {
    return this.form.pristine;
  }

  create(): void {
    this.#run(this.#config.createConfigJson(this.app()), (json) => this.#edit(json));
  }

  sync(): void {
    const api = this.form.value['api'] as string | undefined;
    this.#run(this.#config.syncConfigJson(this.app(), api), (json) => this.#edit(json));
  }

  submit(): void {
    const values = this.#nestedValues();
    this.#run(this.#config.setConfigJson(this.app(), values), () => {
      const { companyLogo, ...saved } = values;
      this.apps()[this.app()] = Object.assign(this.json, saved);
      this.form.markAsPristine();
    });
  }

  onFileInput(event: Event): void {
    const file = (event.target as HTMLInputElement).files?.[0];
    if (!file) return;
    if (file.type !== 'image/png') {
      return this.#bar.showText(this.texts().notPng);
    }
    if (file.size > LARGEST_LOGO) {
      return this.#bar.showText(this.texts().tooLarge);
    }
    const reader = new FileReader();
    reader.onload = () => this.filePreview.set(String(reader.result));
    reader.readAsDataURL(file);
    this.form.controls['companyLogo'].setValue(file);
    this.form.markAsDirty();
  }

  protected kind(): string {
    return this.json.mobile || this.app().includes('Mobile') ? 'Mobile' : 'Browser';
  }

  /**
   * Passes the call's result to `take`. Without a result, mostly after a failure, the form stays as
   * it was. The user has already seen a message.
   */
  #run<T>(call: Observable<T | undefined>, take: (result: T) => void): void {
    this.loaded.set(false);
    call
      .pipe(finalize(() => this.loaded.set(true)))
      .subscribe((result) => void (result && take(result)));
  }

  #edit(record: ConfigValues): void {
    this.json = this.apps()[this.app()] = this.#withOurServer(record);
    this.noJson = false;
    const { api, server, client } = this.json;
    this.filePreview.set(`${api || server}ui/${client}/web/config/app/${this.app()}/logo`);

    const entries = Object.entries(this.json)
      .filter(([key]) => !FIXED_KEYS.includes(key) && !key.includes('.'))
      .flatMap(([key, value]) =>
        isRecord(value)
          ? Object.entries(value).map(([inner, item]) => toEntry(`${key}.${inner}`, item))
          : [toEntry(key, value)],
      );
    this.formControls = entries.filter(({ type }) => type !== 'boolean');
    this.formBooleanControls = entries.filter(({ type }) => type === 'boolean');
    this.form = new FormRecord({});
    for (const { key, control } of [...entries, toEntry('companyLogo', '')]) {
      this.form.addControl(key, control);
    }
    this.loaded.set(true);
  }

  #withOurServer(record: ConfigValues): ConfigValues {
    const { client, server } = this.#config.getConfig();
    return { ...record, client, server };
  }

  #nestedValues(): ConfigValues {
    const values: ConfigValues = {};
    for (const [name, value] of Object.entries(this.form.value)) {
      const [key, ...inner] = name.split('.');
      values[key] = inner.length ? { ...(values[key] as object), [inner.join('.')]: value } : value;
    }
    return values;
  }
}

function toEntry(key: string, value: unknown): Entry {
  return { key, control: new FormControl(value), type: typeof value };
}
