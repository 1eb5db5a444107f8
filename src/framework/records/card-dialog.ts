import { Component, inject, input } from '@angular/core';
import { TourStep } from '@core/tour/tour-step';
import type { CardDialogBase } from '@framework/screens/bases/card-dialog-base';
import { RecordScreen } from './record-screen';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';

/**
 * Adds a dialog's title and buttons to the fields of a `CardDialogBase`. Needs `[recordScreen]`.
 */
@Component({
  selector: 'card-dialog',
  imports: [DialogFrame, TourStep],
  template: `
    <dialog-frame
      [heading]="screen().formLabel()"
      [busy]="screen().submitting()"
      [cancelLabel]="screen().labelText('cancelBtn')"
      [confirmLabel]="screen().labelText('confirmBtn')"
      [canConfirm]="screen().temAlteracoes()"
      [heldBack]="screen().heldBack()"
      [explainsRefusal]="screen().form().invalid"
      (cancelled)="screen().close()"
      (confirmed)="screen().update()"
      (refused)="showMissing(form)"
    >
      <form #form [tourStep]="step()" (prev)="screen().dialogRef()?.close()"><ng-content /></form>
    </dialog-frame>
  `,
  styles: ':host { display: contents }',
})
export class CardDialog {
  /** The form's step in a guided tour. */
  readonly step = input<string>();

  protected readonly screen =
    inject<RecordScreen<CardDialogBase<object>>>(RecordScreen).recordScreen;

  protected showMissing(form: HTMLElement): void {
    this.screen().form().markAllAsTouched();
    const field = form.querySelector<HTMLElement>(':is(input, textarea, mat-select).ng-invalid');
    if (field) field.focus();
    else form.querySelector('[role=alert]')?.scrollIntoView({ block: 'center' });
  }
}
