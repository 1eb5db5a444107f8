import { Component, inject, input, signal, type OnInit } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiFileService } from '@framework/files/file-service';
import { KelNgUiFileUploader } from '@framework/files/uploader/uploader';
import type { ProcessId } from '@framework/files/wfm-document';
import { injectFieldQuestions, RecordScreen, type EditScreen } from './record-screen';

/** In a form: the browser's uploader on one key. */
@Component({
  selector: 'record-files',
  imports: [KelNgUiFileUploader],
  template: `
    @if (screen().isEditable(key()) && ask().control(key()); as control) {
      @if (documents() === 'failed' && lacksDocuments()) {
        <p role="alert">{{ unread() }}</p>
      }
      <kel-ng-ui-file-uploader
        [controller]="control"
        [label]="screen().getLabel(key())"
        [maximumFileSize]="ask().maxFileSize(key())"
        [multiple]="ask().isMultiple(key())"
        [supportedFiles]="screen().getSupportedFiles(key())"
        [canUpload]="ask().isVisible(key())"
        [canDownload]="ask().isVisible('download')"
        [canRemove]="ask().isVisible('remove')"
        [wfProcId]="wfProcId()"
        (fileAccept)="ask().fileAccepted($event)"
        (fileRemove)="ask().fileRemoved($event)"
      />
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    p {
      margin: 0 0 var(--kel-space-2);
      color: var(--mat-sys-error);
    }
  `,
})
export class RecordFiles implements OnInit {
  readonly #files = inject(KelNgUiFileService);

  readonly key = input.required<string>();
  /** Starts with that process's documents. For one key of a form only, or a save sends them twice. */
  readonly wfProcId = input<ProcessId>();

  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  protected readonly ask = injectFieldQuestions();
  protected readonly documents = signal<'ready' | 'loading' | 'failed'>('ready');
  protected readonly unread = ownTexts({
    pt: 'Não foi possível ler os documentos do pedido. Anexe-os de novo, ou feche e volte a abrir.',
    en: "The request's documents could not be read. Attach them again, or close and open again.",
  });

  /** This read shares the uploader's request. */
  ngOnInit(): void {
    if (!this.wfProcId() || !this.screen().isEditable(this.key())) return;
    this.documents.set('loading');
    void this.#files
      .getAttachments(this.wfProcId())
      .then(({ complete }) => this.documents.set(complete ? 'ready' : 'failed'));
  }

  /** A save replaces the process's documents: it needs them, or the user's new ones. */
  lacksDocuments(): boolean {
    return this.documents() !== 'ready' && !this.ask().control(this.key())?.dirty;
  }
}
