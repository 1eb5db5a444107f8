import { Component, computed } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { AttachButtonBase } from '../attach/attach-button-base';
import { filesIn } from '../file-facts';
import { KelNgUiFileDialogMobile } from './file-dialog-mobile';

/** The attach button that opens the phone's file list. Without `label` it bears the label of `attachBtn`. */
@Component({
  selector: 'kel-ng-ui-file-button-mobile',
  imports: [MatButton, MatIcon],
  template: `
    @if (shown()) {
      <button
        matButton="outlined"
        type="button"
        class="upload-trigger"
        [attr.id]="id()"
        (click)="openUploader()"
      >
        <mat-icon [class]="iconClass()">attach_file</mat-icon>
        {{ name() }} {{ mark() }}
      </button>
    }
  `,
  styleUrl: '../attach/attach-button.scss',
})
export class KelNgUiFileButtonMobile extends AttachButtonBase {
  protected readonly dialog = KelNgUiFileDialogMobile;

  /** How many files there are, or the mark of a required field while one is missing. */
  protected readonly mark = computed(() => {
    const { length } = filesIn(this.control().value);
    if (length) return `(${length})`;
    return this.control().invalid ? '*' : '';
  });
}
