import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import { Component, inject } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { MatFormField, MatInput } from '@angular/material/input';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { DialogResult } from '@framework/screens/dialogs/dialog-data';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';
import { holdTypedText } from '@framework/screens/dialogs/hold-typed-text';

export interface SubmissionDialogData {
  /** The caller's view. Its `view` part must hold each of the dialog's "action…" texts. */
  viewConfig: ViewConfig;
  /** The label of the chosen action. */
  action: string;
  /** How many records it applies to. */
  nregistos: number;
  /** Whose request it is. Shows on a separate line. */
  about?: string;
  /** Hides the comment field. */
  noInput?: boolean;
  /** Prefills the comment, for example after a failed attempt. */
  observacoes?: string;
}

export interface SubmissionResult extends DialogResult {
  observacoes: string;
}

/** Asks to confirm an action on approval processes, with a comment. The caller sends the action. */
@Component({
  selector: 'submission',
  imports: [CdkTextareaAutosize, DialogFrame, MatFormField, MatInput, ReactiveFormsModule],
  templateUrl: './submission-dialog.html',
  styleUrl: './submission-dialog.scss',
})
export class SubmissionDialogComponent {
  readonly #dialogRef = inject<MatDialogRef<unknown, SubmissionResult>>(MatDialogRef);
  protected readonly data = inject<SubmissionDialogData>(MAT_DIALOG_DATA);
  protected readonly comment = new FormControl(this.data.observacoes ?? '', { nonNullable: true });
  protected readonly question = this.#wordQuestion();

  constructor() {
    holdTypedText(this.comment);
  }

  protected label(key: string): string {
    return this.data.viewConfig.view[key].label ?? '';
  }

  protected cancel(): void {
    this.#dialogRef.close({ status: -1, observacoes: '' });
  }

  protected confirm(): void {
    this.#dialogRef.close({ status: 1, observacoes: this.comment.value });
  }

  #wordQuestion(): string {
    const { action, nregistos } = this.data;
    // The replacement is a function, since "$" in a replacement text is special.
    const message = this.label('actionMessage').replace('##NAME##', () => action);
    const count = this.label('actionSubMessage').replace('##N##', String(nregistos));
    const question = nregistos > 1 ? `${message} ${count}` : message;
    return message.trimEnd().endsWith('?') ? question : `${question}?`;
  }
}
