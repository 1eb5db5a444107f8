import { LiveAnnouncer } from '@angular/cdk/a11y';
import type { StepperSelectionEvent } from '@angular/cdk/stepper';
import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  afterRenderEffect,
  ChangeDetectorRef,
  Component,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatIcon } from '@angular/material/icon';
import { MatStep, MatStepper, MatStepperModule } from '@angular/material/stepper';
import { fromEvent, merge } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { RepeatedPresses } from '@core/presses';
import { mustStay } from './step-navigation';
import type { StepperFormEntry, StepperFormList, StepperHeader } from './stepper-form-entry';

/**
 * Makes Material render the step's header again. Material does so only if a signal changes, and the
 * validity of the step's form isn't a signal.
 */
function refreshHeader(step: MatStep): void {
  if (!step.interacted) return;
  step.interacted = false;
  step.interacted = true;
}

/**
 * What both steppers share: the steps themselves, and the mark on each step that the user has left.
 */
@Component({
  selector: 'kel-steps',
  imports: [MatIcon, MatStepperModule, NgTemplateOutlet],
  templateUrl: './steps.html',
  styleUrl: './steps.scss',
})
export class KelSteps {
  readonly stepperMode = input.required<string>();
  readonly viewMode = input.required<string | undefined>();
  readonly forms = input.required<StepperFormList>();
  readonly isLinear = input<boolean | ''>();
  readonly selectedIndex = input(0);
  readonly finishedSteps = input(0);
  readonly header = input<StepperHeader>();
  readonly data = input<unknown>();
  readonly finishedIcon = input<'check' | 'number'>('check');
  readonly selectionChange = output<StepperSelectionEvent>();
  readonly loadChange = output<MatStepper>();
  /** The user has clicked on a header, but can't leave the open step yet. */
  readonly refused = output();

  readonly stepper = viewChild(MatStepper);

  protected readonly marks = new WeakMap<StepperFormEntry, 'valid' | 'invalid'>();
  protected readonly unfinished = ownTexts({ pt: 'Por completar', en: 'Not complete' });

  // The rendered steps. `forms` may already differ if the parent component has changed it in place.
  private readonly steps = viewChildren(MatStep);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  readonly #announcer = inject(LiveAnnouncer);
  readonly #presses = inject(RepeatedPresses);
  #place?: { step: unknown; index: number };
  #keepingPlace = false;

  constructor() {
    effect(() => {
      const stepper = this.stepper();
      if (stepper) untracked(() => this.loadChange.emit(stepper));
    });

    const presses = ['click', 'keydown'].map((name) =>
      fromEvent<MouseEvent | KeyboardEvent>(this.#element, name, { capture: true }),
    );
    merge(...presses)
      .pipe(takeUntilDestroyed())
      .subscribe((press) => this.#blockStepChange(press));
    // The buttons depend on the steps' validity. Code can change that without any event in the
    // page, so rendering must be triggered here.
    const view = inject(ChangeDetectorRef);
    afterRenderEffect((onCleanup) => {
      const steps = this.steps();
      const changes = merge(...this.forms().map(({ group }) => group.events));
      const following = changes.subscribe(() => {
        view.markForCheck();
        untracked(() => steps.forEach(refreshHeader));
      });
      onCleanup(() => following.unsubscribe());
      untracked(() => this.#keepPlace(steps));
    });
  }

  getHeaderLabel(index: number): string {
    return (this.header()?.label || '')
      .replace('#X#', String(index + 1))
      .replace('#N#', String(this.forms().length));
  }

  protected changeStep(event: StepperSelectionEvent): void {
    if (this.#keepingPlace) return;
    // Otherwise a double click on "next" would skip a step, or send the form.
    this.#presses.swallowRest();
    this.#place = { step: event.selectedStep, index: event.selectedIndex };
    this.#keepFocus(event.selectedIndex);
    const left = this.forms()[event.previouslySelectedIndex];
    const entered = this.forms()[event.selectedIndex];
    this.selectionChange.emit(event);
    if (this.viewMode() === 'view') return;
    this.marks.delete(entered);
    // Not `valid`: a step with nothing to fill in is disabled, and Angular then calls it neither
    // valid nor invalid.
    if (left) this.marks.set(left, left.group.invalid ? 'invalid' : 'valid');
  }

  /**
   * Stops a click on another step's header while the user can't leave the open step. Material has
   * no way to refuse the change, so the click must not reach it.
   */
  #blockStepChange(press: MouseEvent | KeyboardEvent): void {
    const isHeader = !!(press.target as Element).closest('mat-step-header');
    const isPress = !('key' in press) || ['Enter', ' '].includes(press.key);
    const group = this.forms().at(this.stepper()?.selectedIndex ?? 0)?.group;
    if (!isHeader || !isPress || !group || !mustStay(group)) return;
    press.preventDefault();
    press.stopPropagation();
    this.refused.emit();
  }

  /**
   * Keeps the user on their step when others are added or removed, or on the nearest one if theirs
   * is gone. Material would keep only the index.
   */
  #keepPlace(steps: readonly MatStep[]): void {
    const stepper = this.stepper();
    if (!stepper) return (this.#place = undefined);
    const kept = steps.findIndex((step) => step === this.#place?.step);
    const former = this.#place?.index ?? stepper.selectedIndex;
    const index = kept < 0 ? Math.min(former, steps.length - 1) : kept;
    this.#place = { step: steps[index], index };

    const { linear } = stepper;
    this.#keepingPlace = true;
    stepper.linear = false;
    stepper.selectedIndex = index;
    stepper.linear = linear;
    this.#keepingPlace = false;
    // Without this, a new step before the open one would keep the user from going on, even if it is
    // valid.
    const done = Math.max(index, this.finishedSteps());
    if (linear) for (const step of steps.slice(0, done)) step.interacted = true;
  }

  /**
   * Moves the focus to the new step's header if the clicked button was removed or disabled. If the
   * header doesn't have the focus, screen readers announce the step's title.
   */
  #keepFocus(index: number): void {
    const pressed = this.#element.ownerDocument.activeElement;
    afterNextRender(
      () => {
        const isLost = !pressed?.isConnected || pressed.matches(':disabled');
        const header = this.#element.querySelectorAll<HTMLElement>('mat-step-header')[index];
        if (isLost) header?.focus({ preventScroll: true });
        if (!header?.matches(':focus')) {
          void this.#announcer.announce(this.forms()[index]?.title || '');
        }
      },
      { injector: this.#injector },
    );
  }
}
