import { Component, computed } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { AttachButtonBase } from '../attach/attach-button-base';
import { filesIn } from '../file-facts';
import { KelNgUiFileDialogMobile } from './file-dialog-mobile';

/**
 * The attach button that opens `KelNgUiFileDialogMobile`, in a browser too. Without `label`, it has
 * the label of `attachBtn` in the view.
 */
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
        [disabled]="isListing()"
        (click)="openUploader()"
      >
        <mat-icon [class]="iconClass()">attach_file</mat-icon>
        {{ text() }}
      </button>
    }
  `,
  styleUrl: '../attach/attach-button.scss',
})
export class KelNgUiFileButtonMobile extends AttachButtonBase {
  protected readonly dialog = KelNgUiFileDialogMobile;

  readonly #texts = ownTexts({
    pt: {
      readFailed: '(indisponíveis)',
      of: (some: number, all: number) => `(${some} de ${all})`,
    },
    en: { readFailed: '(unavailable)', of: (some, all) => `(${some} of ${all})` },
  });

  protected readonly text = computed(() =>
    this.isListing() ? `${this.name()}…` : `${this.name()} ${this.#mark()}`,
  );

  /** The number of files: "(2 of 3)" if one could not be read, "*" if a required one is missing. */
  readonly #mark = computed(() => {
    const { length } = filesIn(this.control().value);
    const unread = this.unread();
    if (unread?.length) return this.#texts().of(length, length + unread.length);
    if (unread) return this.#texts().readFailed;
    if (length) return `(${length})`;
    return this.control().invalid ? '*' : '';
  });
}
