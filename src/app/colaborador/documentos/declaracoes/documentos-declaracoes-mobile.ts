import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord, Validators } from '@angular/forms';
import { MatProgressBar } from '@angular/material/progress-bar';
import { distinctUntilChanged, firstValueFrom } from 'rxjs';
import { holdSessionWhile } from '@core/auth/session-hold';
import { ownTexts } from '@core/config/own-texts';
import { LONG_MESSAGE_MS } from '@core/message-bar/message-bar';
import { injectDownload } from '@framework/files/inject-download';
import { RecordCards } from '@framework/records/record-cards';
import { LoadState } from '@framework/screens/load-state';
import { asText } from '@framework/values/texts';
import { EmployeeRecordListTabBase } from '../../bases/employee-record-list-tab-base';
import { DeclaracoesAc } from './declaracoes-ac';
import { Declaration, declarationFile } from './declaration';
import { DeclarationsService } from './declarations-service';
import { ParameterPanel } from './parameter-panel';

interface Filled {
  declaration: Declaration;
  form: FormRecord;
}

/** The user picks a declaration, fills in what it asks for, and gets it as a file. */
@Component({
  selector: 'documentos-declaracoes-mobile',
  imports: [DeclaracoesAc, LoadState, MatProgressBar, ParameterPanel, RecordCards],
  templateUrl: './documentos-declaracoes-mobile.html',
  styleUrl: './documentos-declaracoes-mobile.scss',
})
export class DocumentosDeclaracoesMobile extends EmployeeRecordListTabBase {
  readonly #declarations = inject(DeclarationsService);
  readonly #download = injectDownload();

  override tabName = 'FenwaColaborador_DocumentosDeclaracoes';

  readonly picked = new FormControl<unknown>('');
  /** Set again when the form's validity changes, so that the floating button shows or hides. */
  readonly chosen = signal<Filled | undefined>(undefined, { equal: () => false });
  /** Keeps the typed values if the user searches the list, and then picks the same declaration. */
  #lastFilled?: Filled;
  protected readonly producing = signal(false);
  protected readonly texts = ownTexts({
    pt: {
      producing: 'A preparar a declaração',
      missing: 'Não foi possível descarregar a declaração. Tente mais tarde.',
    },
    en: {
      producing: 'Preparing the certificate',
      missing: "The certificate couldn't be downloaded. Try again later.",
    },
  });

  constructor() {
    super();
    holdSessionWhile(this.producing);
    this.picked.valueChanges
      .pipe(distinctUntilChanged(), takeUntilDestroyed())
      .subscribe((value) => this.#choose(value));
  }

  /** There is nothing to read here: the picker loads the declarations itself. */
  override get(): void {
    this.afterGet();
  }

  protected override sendReadsNow(): void {}

  override configFab(): void {
    if (!this.isVisible('fab') || !this.isVisible('declaracoesAC')) return;
    this.KelFabService.take(this, {
      name: { pt: 'Descarregar declaração', en: 'Download certificate' },
      icon: 'file_download',
      visible: 'isFabVisible',
      click: 'download',
    });
  }

  override isFabVisible(): boolean {
    return super.isFabVisible() && !!this.chosen()?.form.valid;
  }

  async download(): Promise<void> {
    const { declaration, form } = this.chosen() ?? {};
    if (!declaration || !form?.valid || this.producing()) return;
    this.producing.set(true);
    try {
      const produced = await firstValueFrom(this.#declarations.download(declaration, form.value));
      if (!produced) return;
      const link = asText(produced.link);
      if (!link) {
        const warning = { message: this.texts().missing, status: 0 };
        return this.snackBarNotify.show(warning, LONG_MESSAGE_MS);
      }
      const file = declarationFile(declaration.description, link);
      await this.#download(this.#addressOf(link), file, this.labelText('downloadMessage'));
    } finally {
      this.producing.set(false);
    }
  }

  #addressOf(link: string): string {
    if (link.startsWith('http')) return link;
    const { docxApi, server } = this.config.getConfig();
    return asText(docxApi || server) + link;
  }

  #choose(declaration: unknown): void {
    if (!(declaration instanceof Declaration)) return this.chosen.set(undefined);
    if (declaration === this.#lastFilled?.declaration) return this.chosen.set(this.#lastFilled);
    const controls = declaration.params.map((parameter) => [
      parameter.name,
      new FormControl(parameter.startValue(), parameter.required ? Validators.required : null),
    ]);
    const form = new FormRecord(Object.fromEntries(controls));
    form.statusChanges.subscribe(() => this.chosen.update((chosen) => chosen));
    this.#lastFilled = { declaration, form };
    this.chosen.set(this.#lastFilled);
  }

  // Public API: organisations' own screens use these.

  isACValid(): boolean {
    return !!this.chosen();
  }
}
