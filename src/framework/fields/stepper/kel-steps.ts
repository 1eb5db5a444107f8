import type { StepperSelectionEvent } from '@angular/cdk/stepper';
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectorRef,
  Component,
  effect,
  inject,
  input,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { MatStepper, MatStepperModule } from '@angular/material/stepper';
import { merge } from 'rxjs';
import { ownTexts } from '../../../core/config/own-texts';
import type { StepperFormEntry, StepperFormList, StepperHeader } from './stepper-form-entry';

/** What both steppers share: the steps themselves, and the mark on each one that was left. */
@Component({
  selector: 'kel-steps',
  imports: [MatIcon, MatStepperModule, NgTemplateOutlet],
  templateUrl: './kel-steps.html',
  styleUrl: './kel-steps.scss',
})
export class KelSteps {
  readonly stepperMode = input.required<string>();
  readonly viewMode = input.required<string | undefined>();
  readonly forms = input.required<StepperFormList>();
  readonly isLinear = input<boolean | ''>();
  readonly selectedIndex = input(0);
  readonly header = input<StepperHeader>();
  readonly data = input<unknown>();
  /** What the icon of a finished step shows. */
  readonly finishedIcon = input<'check' | 'number'>('check');
  readonly selectionChange = output<StepperSelectionEvent>();
  readonly loadChange = output<MatStepper>();

  readonly stepper = viewChild(MatStepper);

  protected readonly marks = new WeakMap<StepperFormEntry, 'valid' | 'invalid'>();
  protected readonly unfinished = ownTexts({ pt: 'Por completar', en: 'Not complete' });

  constructor() {
    effect(() => {
      const stepper = this.stepper();
      if (stepper) untracked(() => this.loadChange.emit(stepper));
    });

    // The buttons around the steps follow their validity, which code can change without any event.
    const view = inject(ChangeDetectorRef);
    effect((onCleanup) => {
      const changes = merge(...this.forms().map(({ group }) => group.events));
      const following = changes.subscribe(() => view.markForCheck());
      onCleanup(() => following.unsubscribe());
    });
  }

  getHeaderLabel(index: number): string {
    return (this.header()?.label || '')
      .replace('#X#', String(index + 1))
      .replace('#N#', String(this.forms().length));
  }

  protected changeStep(event: StepperSelectionEvent): void {
    const left = this.forms()[event.previouslySelectedIndex];
    const entered = this.forms()[event.selectedIndex];
    this.selectionChange.emit(event);
    if (this.viewMode() === 'view') return;
    this.marks.delete(entered);
    // A step with nothing to fill in is disabled: neither valid nor to be shown as wrong.
    if (left) this.marks.set(left, left.group.invalid ? 'invalid' : 'valid');
  }
}
