import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { injectFileActionNames } from '../file-action-names';
import { isImage, typeText } from '../file-facts';
import type { Flag, Setting } from '../file-settings';
import { cssImage } from '../image/image-shape';
import type { UploadedFileEntry } from './file-list-base';

let lists = 0;

/** One row for each file: its preview or type, its name and size, and what can be done with it. */
@Component({
  selector: 'kel-file-rows',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MatIcon, MatIconButton],
  templateUrl: './file-rows.html',
  styleUrl: './file-rows.scss',
})
export class FileRows {
  readonly entries = input.required<UploadedFileEntry[]>();
  readonly sizeText = input.required<(bytes: number) => string>();
  readonly imageType = input<Setting>();
  readonly canDownload = input<Flag>();
  readonly canRemove = input<Flag>();
  readonly canCrop = input<Flag>();

  readonly download = output<File>();
  readonly remove = output<number>();
  readonly crop = output<number>();

  protected readonly names = injectFileActionNames();
  readonly #list = ++lists;
  protected readonly rows = computed(() =>
    this.entries().map(({ base64, file }, index) => ({
      file,
      nameId: `kel-file-${this.#list}-${index}`,
      isImage: isImage(file),
      background: cssImage(base64),
      type: typeText(file),
      size: this.sizeText()(file.size),
    })),
  );
}
