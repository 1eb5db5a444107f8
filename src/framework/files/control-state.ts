import { computed, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { AbstractControl } from '@angular/forms';
import { switchMap } from 'rxjs';

/**
 * The control as a signal that also updates after each change of its value or state. Call it in an
 * injection context.
 */
export function controlState(control: Signal<AbstractControl>): Signal<AbstractControl> {
  const event = toSignal(toObservable(control).pipe(switchMap(({ events }) => events)));
  return computed(() => (event(), control()), { equal: () => false });
}
