import { Component, inject, input, viewChild } from '@angular/core';
import { KelNgUiFileUploader } from '../../files/uploader/kel-ng-ui-file-uploader';
import type { ProcessId } from '../../files/wfm-document';
import type { EditFormBase } from '../../views/bases/edit-form-base';
import { RecordScreen } from './record-screen';

/** In a form: the browser's uploader on one key. */
@Component({
  selector: 'record-files',
  imports: [KelNgUiFileUploader],
  template: `
    @if (screen().isEditable(key())) {
      <kel-ng-ui-file-uploader
        [controller]="screen().form().controls[key()]"
        [label]="screen().getLabel(key())"
        [maximumFileSize]="screen().getMaxSize(key())"
        [multiple]="screen().getMultiple(key())"
        [supportedFiles]="screen().getSupportedFiles(key())"
        [canUpload]="screen().isViewVisible(key())"
        [canDownload]="screen().isViewVisible('download')"
        [canRemove]="screen().isViewVisible('remove')"
        [wfProcId]="wfProcId()"
        (fileAccept)="screen().onFileInput($event)"
        (fileRemove)="screen().onFileRemoved($event)"
      />
    }
  `,
  styles: ':host { display: contents }',
})
export class RecordFiles {
  readonly key = input.required<string>();
  /** Starts with that process's documents. For one key of a form only, or a save sends them twice. */
  readonly wfProcId = input<ProcessId>();

  protected readonly screen = inject<RecordScreen<EditFormBase<object>>>(RecordScreen).recordScreen;
  private readonly uploader = viewChild(KelNgUiFileUploader);

  /** A save meanwhile would go out without the documents. */
  isLoading(): boolean {
    return this.uploader()?.loaded() === false;
  }
}
