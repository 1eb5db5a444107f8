import { Component, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { AbstractControl } from '@angular/forms';
import { EMPTY, switchMap } from 'rxjs';
import { KelNgValidatorsService } from './validators-service';

/**
 * The message for a control's first error, once the user has left the control.
 * In a form field, put it inside `<mat-error>`.
 */
@Component({
  selector: 'kel-ng-validation-msg',
  template: `{{ notice() || message() }}`,
  styles: `
    :host {
      display: block;
      color: var(--mat-sys-error);
      font: var(--mat-sys-body-small);
    }

    /* Material puts an inline spacer before the message, so a block would start a line below. */
    :host-context(mat-error) {
      display: inline;
    }
  `,
})
export class KelNgValidationMsg {
  readonly control = input<AbstractControl | null>();
  /** The field's own message. It shows instead of the control's errors. */
  readonly notice = input('');

  readonly #lastEvent = toSignal(
    toObservable(this.control).pipe(switchMap((control) => control?.events ?? EMPTY)),
  );

  protected message(): string | undefined {
    // Without reading this signal, the message would miss a change that code makes to the control.
    this.#lastEvent();
    const control = this.control();
    const [first] = Object.entries(control?.errors ?? {});
    return control?.touched && first
      ? KelNgValidatorsService.getValidatorErrorMessage(...first)
      : undefined;
  }
}
