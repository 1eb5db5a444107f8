import { Component, inject, input } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { MatProgressBar } from '@angular/material/progress-bar';
import { TourStep } from '@core/tour/tour-step';
import type { CardDialogBase } from '@framework/screens/bases/card-dialog-base';
import { RecordScreen } from './record-screen';

/** The title and the buttons around the fields of a `CardDialogBase`. Give it `recordScreen`. */
@Component({
  selector: 'card-dialog',
  imports: [MatButton, MatDialogModule, MatProgressBar, TourStep],
  template: `
    <!-- A first field that took the focus would open its suggestions over the others. -->
    <h2 mat-dialog-title cdkFocusInitial tabindex="-1">{{ screen().formLabel() }}</h2>
    <mat-dialog-content>
      <form #form [tourStep]="step()" (prev)="screen().dialogRef()?.close()"><ng-content /></form>
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton [disabled]="screen().submitting()" (click)="screen().close()">
        {{ screen().labelText('cancelBtn') }}
      </button>
      <button
        matButton="filled"
        disabledInteractive
        [disabled]="!screen().temAlteracoes()"
        (click)="confirm(form)"
      >
        {{ screen().labelText('confirmBtn') }}
      </button>
    </mat-dialog-actions>
    @if (screen().submitting()) {
      <mat-progress-bar mode="indeterminate" [attr.aria-label]="screen().formLabel()" />
    }
  `,
  styleUrl: './card-dialog.scss',
})
export class CardDialog {
  /** The form's step in a guided tour. */
  readonly step = input<string>();

  protected readonly screen =
    inject<RecordScreen<CardDialogBase<object>>>(RecordScreen).recordScreen;

  /** The button keeps the focus while it is off, and a click then shows what is still missing. */
  protected confirm(form: HTMLElement): void {
    if (this.screen().temAlteracoes()) return void this.screen().update();
    this.screen().form().markAllAsTouched();
    const field = form.querySelector<HTMLElement>(':is(input, textarea, mat-select).ng-invalid');
    if (field) field.focus();
    else form.querySelector('[role=alert]')?.scrollIntoView({ block: 'center' });
  }
}
