import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EditorMessageService } from './message-service';

@Component({
  selector: 'kel-wysiwyg-editor-message',
  template: `
    @if (message()) {
      <p class="editor-message" lang="en" (dblclick)="message.set('')">{{ message() }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    .editor-message {
      margin: 0;
      padding: var(--kel-space-1) var(--kel-space-4);
      background: var(--mat-sys-error-container);
      color: var(--mat-sys-on-error-container);
      font: var(--mat-sys-body-small);
    }
  `,
  host: { role: 'status' },
})
export class EditorMessageLine {
  protected readonly message = signal('');

  constructor() {
    inject(EditorMessageService)
      .getMessage()
      .pipe(takeUntilDestroyed())
      .subscribe((text) => this.message.set(text));
  }
}
