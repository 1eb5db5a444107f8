import { Component, inject } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { MatDivider } from '@angular/material/divider';
import { MatProgressBar } from '@angular/material/progress-bar';
import { ViewBase } from '@framework/screens/bases/view-base';
import { DialogFrame, labelIfVisible } from '@framework/screens/dialogs/dialog-frame';
import type { EvaluationMode, TrainingEvaluation } from './training-evaluation';

// Public API: organisations' own screens use these.

export interface EvaluationDialogData {
  content: TrainingEvaluation[];
}

/** The buttons that open a questionnaire, by its status. The last one is highlighted. */
const CHOICES: Partial<Record<string, { key: string; mode: EvaluationMode }[]>> = {
  C: [{ key: 'startBtn', mode: 'insert' }],
  P: [
    { key: 'restartBtn', mode: 'insert' },
    { key: 'continueBtn', mode: 'edit' },
  ],
  F: [{ key: 'verBtn', mode: 'view' }],
};

/**
 * The progress of a trainee's questionnaires. The dialog closes with the `EvaluationMode` that the
 * trainee has chosen.
 */
@Component({
  selector: 'app-avaliacao-dialog',
  imports: [DialogFrame, MatButton, MatDivider, MatProgressBar],
  templateUrl: './avaliacao-dialog.html',
  styles: `
    h3 {
      margin: var(--kel-space-4) 0 var(--kel-space-2);
      font: var(--mat-sys-title-medium);
    }

    .progress {
      display: flex;
      align-items: center;
      gap: var(--kel-space-4);
      margin-bottom: var(--kel-space-4);
      white-space: nowrap;
    }
  `,
})
export class AvaliacaoDialog extends ViewBase {
  readonly #content = inject<EvaluationDialogData>(MAT_DIALOG_DATA).content;

  protected readonly dialogRef = inject<MatDialogRef<unknown, EvaluationMode>>(MatDialogRef);
  protected readonly labelIfVisible = labelIfVisible;
  protected readonly choices = CHOICES[this.#content.at(0)?.status ?? ''] ?? [];
  protected readonly evaluations = this.#content.map((evaluation) => ({
    name: evaluation.acaoNome,
    ...evaluation.progress(),
  }));

  constructor() {
    super();
    this.viewName.set('FenwaRezGroupFormacoesAvaliacao');
  }
}
