import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { injectDialog } from '@core/inject-dialog';
import { UnsavedForms } from '@core/unsaved-forms';
import { QUESTION_ID } from './ask-before-close';
import { ConfirmDialogComponent } from './confirm-dialog';
import type { ConfirmDialogData, DialogResult } from './dialog-data';
import { injectQuestionTexts } from './question-texts';

/**
 * Asks the user before unsaved changes are lost. `UnsavedForms` can't ask until something has
 * injected this class: the portal does, and so must any form that can open without the portal.
 */
@Injectable({ providedIn: 'root' })
export class LeaveQuestion {
  readonly #dialogs = injectDialog();
  readonly #textOf = injectQuestionTexts();

  constructor() {
    inject(UnsavedForms).question = () => this.#ask();
  }

  async #ask(): Promise<boolean> {
    // A dialog is asking about its own form already.
    if (this.#dialogs.isOpen(QUESTION_ID)) return false;
    const data: ConfirmDialogData = {
      title: this.#textOf('confirmTitle'),
      message: this.#textOf('confirmMessage'),
    };
    const question = this.#dialogs.open<unknown, DialogResult>(ConfirmDialogComponent, {
      id: QUESTION_ID,
      role: 'alertdialog',
      data,
    });
    return (await firstValueFrom(question.afterClosed()))?.status === 1;
  }
}
