import { Component, input, output } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { MatProgressBar } from '@angular/material/progress-bar';

/** Asks before a card is removed. A `Removal` does it. */
@Component({
  selector: 'removal-dialog',
  imports: [MatButton, MatDialogModule, MatProgressBar],
  template: `
    <h2 mat-dialog-title>{{ heading() }}</h2>
    <mat-dialog-content>
      {{ question() }}
      @if (warning()) {
        <small>{{ warning() }}</small>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton [mat-dialog-close]="undefined" [disabled]="running()">
        {{ cancelLabel() }}
      </button>
      <button matButton="filled" [disabled]="running()" (click)="confirmed.emit()">
        {{ removeLabel() }}
      </button>
    </mat-dialog-actions>
    @if (running()) {
      <mat-progress-bar mode="indeterminate" [attr.aria-label]="heading()" />
    }
  `,
  styleUrl: './card-dialog.scss',
})
export class RemovalDialog {
  readonly heading = input.required<string>();
  readonly question = input.required<string>();
  readonly warning = input('');
  readonly cancelLabel = input.required<string>();
  readonly removeLabel = input.required<string>();
  readonly running = input(false);
  readonly confirmed = output();
}
