import { Component, DestroyRef, inject, input, output, type OnInit } from '@angular/core';
import { UnreadFiles } from '@framework/files/attach/unread-files';
import { injectFileActionNames } from '@framework/files/file-action-names';
import { StoredFiles } from '@framework/files/stored-files';
import { KelNgUiFileUploader } from '@framework/files/uploader/uploader';
import type { ProcessId, WfmDocument } from '@framework/files/wfm-document';
import { injectScreenFields, RecordScreen, type EditScreen } from './record-screen';

/** Attaches files to the form control `key`, with the uploader for browsers. */
@Component({
  selector: 'record-files',
  imports: [KelNgUiFileUploader, UnreadFiles],
  template: `
    @if (screen().isEditable(key()) && fields().control(key()); as control) {
      @if (stored.unread(); as documents) {
        <unread-files [documents]="documents" (again)="load()" />
      }
      <kel-ng-ui-file-uploader
        [controller]="control"
        [label]="screen().getLabel(key())"
        [maximumFileSize]="fields().maxFileSize(key())"
        [multiple]="fields().isMultiple(key())"
        [supportedFiles]="screen().getSupportedFiles(key())"
        [canUpload]="fields().isVisible(key())"
        [canDownload]="fields().isVisible('download')"
        [canRemove]="fields().isVisible('remove')"
        (fileAccept)="fields().fileAccepted($event)"
        (fileRemove)="fields().fileRemoved($event)"
      />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class RecordFiles implements OnInit {
  readonly key = input.required<string>();
  /**
   * Loads this process's documents into the field. Set it for only one key of a form: otherwise a
   * save would send them twice.
   */
  readonly wfProcId = input<ProcessId>();
  /** Emits this process's documents, before they are in the control. */
  readonly listed = output<WfmDocument[]>();

  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  protected readonly fields = injectScreenFields();
  readonly #lifetime = inject(DestroyRef);
  protected readonly stored = new StoredFiles((documents) => {
    if (!this.#lifetime.destroyed) this.listed.emit(documents);
  });
  readonly #names = injectFileActionNames();

  ngOnInit(): void {
    if (this.wfProcId()) this.load();
  }

  protected load(): void {
    const control = this.fields().control(this.key());
    if (!control || !this.screen().isEditable(this.key())) return;
    this.stored.load(this.wfProcId(), {
      control,
      multiple: !!this.fields().isMultiple(this.key()),
      name: this.#names().attachments,
    });
  }
}
