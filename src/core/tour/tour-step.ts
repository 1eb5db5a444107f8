import { DestroyRef, Directive, inject, Injectable, input, output, signal } from '@angular/core';

export type TourEvent = 'next' | 'prev' | 'done' | 'show';

/** Connects an organisation's guided tour with our screens. The client itself has no tour. */
@Injectable({ providedIn: 'root' })
export class GuidedTour {
  readonly inProgress = signal(false);
  readonly steps = new Set<TourStep>();

  // Public API: organisations' own screens use these.

  /** Emits the tour's event on each element with this step name. */
  send(name: string, event: TourEvent): void {
    for (const step of [...this.steps]) {
      if (step.tourStep() === name) step[event].emit();
    }
  }
}

/** Names an element as a step of a guided tour. */
@Directive({ selector: '[tourStep]', host: { '[attr.data-tour-step]': 'tourStep()' } })
export class TourStep {
  readonly tourStep = input.required<string | null | undefined>();
  readonly next = output();
  readonly prev = output();
  readonly done = output();
  readonly show = output();

  constructor() {
    const { steps } = inject(GuidedTour);
    steps.add(this);
    inject(DestroyRef).onDestroy(() => steps.delete(this));
  }
}
