import { Directive, output, signal } from '@angular/core';

/** Emits the files dropped on its element, which has the class "file-over" during the drag. */
@Directive({
  selector: '[kelFileDropZone]',
  host: {
    '[class.file-over]': 'over()',
    '(dragover)': 'hover($event)',
    '(dragleave)': 'over.set(false)',
    '(drop)': 'take($event)',
  },
})
export class FileDropZone {
  readonly dropped = output<File[]>();
  protected readonly over = signal(false);

  protected hover(event: DragEvent): void {
    event.preventDefault();
    this.over.set(true);
  }

  protected take(event: DragEvent): void {
    // Without `preventDefault` the browser would leave the form to show the file.
    event.preventDefault();
    this.over.set(false);
    this.dropped.emit(Array.from(event.dataTransfer?.files ?? []));
  }
}
