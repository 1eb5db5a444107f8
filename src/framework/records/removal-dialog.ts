import { Component, inject, input, output } from '@angular/core';
import { MatDialogRef } from '@angular/material/dialog';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';

/** Asks the user to confirm that a card is removed. `Removal` then removes it. */
@Component({
  selector: 'removal-dialog',
  imports: [DialogFrame],
  template: `
    <dialog-frame
      kind="question"
      [heading]="heading()"
      [busy]="running()"
      [cancelLabel]="cancelLabel()"
      [confirmLabel]="removeLabel()"
      (cancelled)="dialogRef.close()"
      (confirmed)="confirmed.emit()"
    >
      {{ question() }}
      @if (warning()) {
        <small>{{ warning() }}</small>
      }
    </dialog-frame>
  `,
  styles: `
    :host {
      display: contents;
    }

    small {
      display: block;
      margin-top: var(--kel-space-2);
      font: var(--mat-sys-body-small);
    }
  `,
})
export class RemovalDialog {
  readonly heading = input.required<string>();
  readonly question = input.required<string>();
  readonly warning = input('');
  readonly cancelLabel = input.required<string>();
  readonly removeLabel = input.required<string>();
  readonly running = input(false);
  readonly confirmed = output();

  protected readonly dialogRef = inject(MatDialogRef);
}
