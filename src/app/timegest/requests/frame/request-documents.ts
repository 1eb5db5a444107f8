import { Component, computed, inject, input } from '@angular/core';
import { KelNgUiFileUploadMobile } from '@framework/files/mobile/file-upload-mobile';
import { injectScreenFields, RecordScreen } from '@framework/records/record-screen';
import type { EditFormBase } from '@framework/screens/bases/edit-form-base';
import type { ViewMode } from '@framework/view-config/view-config';
import { RequestRow } from './request-row';

@Component({
  selector: 'request-documents',
  imports: [KelNgUiFileUploadMobile],
  template: `
    @let form = screen();
    @if (form.isEditable('upload') && fields().control('upload'); as upload) {
      <div role="group" [attr.aria-labelledby]="id() + '-label'">
        <div class="kel-label" [id]="id() + '-label'">{{ form.labelText('upload') }}</div>
        <kel-ng-ui-file-upload-mobile
          [id]="id()"
          [controller]="upload"
          [label]="form.getLabel('upload')"
          [multiple]="limits()?.multiple"
          [maximumFileSize]="limits()?.maximumFileSize"
          [supportedFiles]="limits()?.supportedFiles"
          [canUpload]="form.isViewVisible('upload')"
          [canDownload]="form.isViewVisible('download')"
          [canRemove]="form.isViewVisible('remove')"
          [canCrop]="form.isViewVisible('crop')"
          [imageType]="form.getLabel('imageType')"
          [imageQuality]="form.getLabel('imageQuality')"
          [imageWidthResize]="form.getLabel('imageWidthResize')"
          [imageHeightResize]="form.getLabel('imageHeightResize')"
          [viewConfig]="form.viewConfig()"
          [dialogRef]="form.dialogRef()"
          (fileAccept)="form.onFileInput($event)"
          (fileRemove)="form.onFileRemoved($event)"
        />
      </div>
    }
  `,
})
export class RequestDocuments {
  /** Which part of the view contains the limits for the files: their number, size and types. */
  readonly limitsOf = input<ViewMode>('insert');

  readonly #row = inject(RequestRow);
  protected readonly screen = inject<RecordScreen<EditFormBase>>(RecordScreen).recordScreen;
  protected readonly fields = injectScreenFields();
  protected readonly id = computed(() => this.#row.idOf('upload'));
  protected readonly limits = computed(
    () => this.screen().viewConfig()?.[this.limitsOf()]['upload'],
  );
}
