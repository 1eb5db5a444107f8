import { Component } from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { AttachButtonBase } from '../attach/attach-button-base';
import { KelNgUiFileUploaderDialog } from './uploader-dialog';

/** The attach button for computers: its dialog has a drop zone. */
@Component({
  selector: 'kel-ng-ui-file-uploader-button',
  imports: [MatButton, MatIcon, MatIconButton],
  template: `
    @if (shown() && label()) {
      <button
        matButton
        type="button"
        [attr.id]="id()"
        [disabled]="isListing()"
        (click)="openUploader()"
      >
        <mat-icon [class]="iconClass()">attachment</mat-icon>
        {{ label() }}
      </button>
    } @else if (shown()) {
      <button
        matIconButton
        type="button"
        [attr.id]="id()"
        [attr.aria-label]="name()"
        [title]="name()"
        [disabled]="isListing()"
        (click)="openUploader()"
      >
        <mat-icon [class]="iconClass()">attachment</mat-icon>
      </button>
    }
  `,
  styleUrl: '../attach/attach-button.scss',
})
export class KelNgUiFileUploaderButton extends AttachButtonBase {
  protected readonly dialog = KelNgUiFileUploaderDialog;
}
