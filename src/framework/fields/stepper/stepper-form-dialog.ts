import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  inject,
  linkedSignal,
  signal,
  type Signal,
  type TemplateRef,
} from '@angular/core';
import type { AbstractControl, FormGroup } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import type { MatStepper } from '@angular/material/stepper';
import { AuthService } from '@core/auth/auth-service';
import { ownTexts } from '@core/config/own-texts';
import { injectDialog } from '@core/inject-dialog';
import { TourStep } from '@core/tour/tour-step';
import { ViewBase } from '@framework/screens/bases/view-base';
import { askBeforeClose } from '@framework/screens/dialogs/ask-before-close';
import { StepNavigation } from './step-navigation';
import { StepperForm } from './stepper-form';
import type { StepperFormList } from './stepper-form-entry';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';

/** The dialog's data. Any other property is for the form inside. */
export interface RequestDialogData {
  viewName: string;
  /** "ADD", "EDIT" or "VIEW". */
  mode: string;
  /**
   * Rendered with the context `data`, `viewConfig`, `dialogRef` and `dialog`. It must pass its form
   * to `dialog.onFormChanges`.
   */
  template: TemplateRef<unknown>;
}

/** The form inside the dialog. Most have one step for each row of their request. */
export interface SteppedRequestForm {
  forms: Signal<StepperFormList>;
  form: Signal<FormGroup>;
  isEditable(key: string): boolean | '';
  getLabel(key: string): string | false;
  update(): unknown;
  temAlteracoes(): boolean;
  submitting(): boolean;
  /** Whether a save is under way that has sent nothing yet. */
  isPreparing?(): boolean;
  giveUp?(): void;
  /**
   * Why the form can't be sent; "" if it can. With `part`, why the user can't go on from that step.
   */
  heldBack?(part?: AbstractControl, partName?: string): string;
}

const MODE_WORDS: Record<'pt' | 'en', Partial<Record<string, string>>> = {
  pt: { edit: 'Editar', insert: 'Adicionar', add: 'Adicionar', view: 'Ver' },
  en: { edit: 'Edit', insert: 'Add', add: 'Add', view: 'View' },
};

/** Gives a request form its title, stepper and action bar. It reads no record itself. */
@Component({
  selector: 'stepper-dialog',
  imports: [DialogFrame, MatButton, NgTemplateOutlet, StepperForm, TourStep],
  templateUrl: './stepper-form-dialog.html',
  styles: `
    .container {
      display: flex;
      flex-direction: column;
      min-height: 0;
    }

    // On a phone, the user changes the step by clicking the steps' headers.
    @media (max-width: 599px) {
      .step-button {
        display: none;
      }
    }
  `,
})
export class StepperDialog extends ViewBase {
  readonly data = inject<RequestDialogData>(MAT_DIALOG_DATA);
  readonly dialogRef = inject(MatDialogRef);
  readonly #dialog = injectDialog();
  readonly #modeWords = ownTexts(MODE_WORDS);

  readonly stepperForm = signal<SteppedRequestForm | undefined>(undefined);
  readonly stepperElement = signal<MatStepper | undefined>(undefined);
  /** The index of the open step. It also changes when steps before it are added or removed. */
  readonly stepperIdx = linkedSignal(() => this.stepperElement()?.selectedIndex ?? 0);

  protected readonly navigation = new StepNavigation(() => ({
    stepper: this.stepperElement(),
    steps: this.stepperForm()?.forms() ?? [],
    form: this.stepperForm(),
    isLinear: this.isLinear(),
    confirms: this.confirms(),
  }));
  protected readonly self = this;
  protected readonly signedIn = inject(AuthService).getAuthUser().userId >= 0;
  protected readonly mode = this.data.mode.toLowerCase();

  constructor() {
    super();
    this.viewName.set(this.data.viewName);
  }

  override async start(): Promise<void> {
    if (this.signedIn) await super.start();
  }

  onFormChanges(form: SteppedRequestForm): void {
    this.stepperForm.set(form);
  }

  onLoaded(stepper: MatStepper): void {
    this.stepperElement.set(stepper);
  }

  onSelectionChange({ selectedIndex }: { selectedIndex: number }): void {
    this.stepperIdx.set(selectedIndex);
  }

  getModoLabel(): string {
    return this.#modeWords()[this.mode] ?? '';
  }

  close(): void {
    askBeforeClose(this.stepperForm(), this.dialogRef, this, this.#dialog);
  }

  protected isLinear(): boolean {
    return !!this.stepperForm()?.isEditable('linear');
  }

  protected isLast(): boolean {
    return this.stepperIdx() >= (this.stepperForm()?.forms().length ?? 0) - 1;
  }

  protected confirms(): boolean {
    const atTheEnd = this.isLast() && !!this.stepperForm()?.isEditable('botaoConfirmar');
    return this.data.mode !== 'VIEW' && (!this.isLinear() || atTheEnd);
  }

  protected heading(): string {
    const hosted = this.stepperForm();
    if (!hosted?.isEditable('Titulo')) return '';
    return `${this.getModoLabel()} ${hosted.getLabel('Titulo') || ''}`;
  }

  // Public API: organisations' own screens use these.

  onFormChange(form: SteppedRequestForm): void {
    this.onFormChanges(form);
  }
}
