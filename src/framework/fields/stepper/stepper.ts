import type { StepperSelectionEvent } from '@angular/cdk/stepper';
import { Component, DOCUMENT, ElementRef, inject, input, output, viewChild } from '@angular/core';
import { MatButton } from '@angular/material/button';
import type { MatStepper } from '@angular/material/stepper';
import { TourStep } from '@core/tour/tour-step';
import { HeldBack } from '@framework/screens/held-back';
import { StepNavigation } from './step-navigation';
import { KelSteps } from './steps';
import type { StepperFormList, StepperHeader, StepperHost } from './stepper-form-entry';

/** A form as numbered steps, with the buttons that its view configuration names. */
@Component({
  selector: 'kel-ng-ui-stepper',
  imports: [HeldBack, KelSteps, MatButton, TourStep],
  templateUrl: './stepper.html',
  styles: `
    :host {
      display: block;
    }

    .buttons {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: flex-end;
      gap: var(--kel-space-2);
      padding-top: var(--kel-space-2);
    }

    held-back {
      flex: 0 1 auto;
    }

    /* On a phone, the message bar would cover the buttons. So it shows below them if there's room, and
       otherwise above. In a browser without anchor positioning, it stays 80px above the bottom. */
    @media (max-width: 599px) {
      .buttons {
        anchor-name: --kel-step-buttons;
      }

      ::ng-deep kel-ng-http-snackbar[popover] {
        top: anchor(--kel-step-buttons bottom, 0);
        align-self: end;
        position-try-fallbacks: --kel-above-step-buttons;
      }

      @position-try --kel-above-step-buttons {
        top: 0;
        bottom: max(80px + var(--kel-inset-bottom), anchor(--kel-step-buttons top));
      }

      @supports not (position-try-fallbacks: --kel-above-step-buttons) {
        ::ng-deep html {
          --kel-message-bottom: 80px;
        }
      }
    }
  `,
})
export class KelNgUiStepper {
  readonly stepperMode = input('horizontal');
  readonly viewMode = input<string | undefined>('insert');
  readonly steps = input(true);
  readonly forms = input<StepperFormList>([]);
  readonly selectedIndex = input(0);
  /**
   * How many steps of a linear stepper count as visited at the start. The header of a visited step
   * is clickable if all steps before it are valid.
   */
  readonly finishedSteps = input(0);
  readonly isLinear = input<boolean | ''>();
  /** Submits each step when the user leaves it. */
  readonly isChecklist = input<boolean | ''>();
  readonly header = input<StepperHeader>();
  readonly data = input<unknown>();
  /** The form that the buttons act on. Without it, the stepper has no buttons. */
  readonly stepperForm = input<StepperHost>();
  readonly selectionChange = output<StepperSelectionEvent>();
  readonly loadChange = output<MatStepper>();

  readonly #document = inject(DOCUMENT);
  protected readonly stepList = viewChild.required(KelSteps);
  private readonly reason = viewChild<HeldBack, ElementRef<HTMLElement>>(HeldBack, {
    read: ElementRef,
  });

  protected readonly navigation = new StepNavigation(() => ({
    stepper: this.stepList().stepper(),
    steps: this.forms(),
    form: this.stepperForm(),
    isLinear: !!(this.isChecklist() || this.isLinear()),
    confirms: this.isLast() && !this.isChecklist() && this.viewMode() !== 'view',
  }));

  isDisabled(): boolean {
    return !this.navigation.mayGoOn();
  }

  isFormValid(): boolean {
    const current = this.forms().at(this.#index());
    return !!(this.isChecklist() ? current?.group.valid : current?.component?.isFormValid());
  }

  step(index: number): void {
    const host = this.stepperForm();
    if (!host) return;
    host.stepperIdx = index;
    if (this.isChecklist()) host.submit();
  }

  /** Submits even an incomplete step. The confirm button checks the step before it calls this. */
  submit(index: number): void {
    const host = this.stepperForm();
    if (!host) return;
    host.stepperIdx = index;
    host.submit();
  }

  onSelectionChange(event: StepperSelectionEvent): void {
    this.selectionChange.emit(event);
    this.step(event.previouslySelectedIndex);
    if (this.stepperForm()) this.#document.getElementById('side-nav-content')?.scrollTo(0, 0);
  }

  protected confirm(index: number): void {
    if (this.isFormValid()) this.submit(index);
    else this.navigation.showMissing();
  }

  protected showReason(): void {
    this.reason()?.nativeElement.scrollIntoView({ block: 'nearest' });
  }

  protected isLast(): boolean {
    return this.#index() === this.forms().length - 1;
  }

  #index(): number {
    return this.stepList().stepper()?.selectedIndex ?? 0;
  }

  // Public API: organisations' own screens use these.

  getHeaderLabel(index: number): string {
    return this.stepList().getHeaderLabel(index);
  }
}
