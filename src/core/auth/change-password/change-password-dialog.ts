import { Component, inject, signal } from '@angular/core';
import {
  FormControl,
  FormGroup,
  ReactiveFormsModule,
  Validators,
  type AbstractControl,
  type ValidatorFn,
} from '@angular/forms';
import { MatButton } from '@angular/material/button';
import type { ErrorStateMatcher } from '@angular/material/core';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { MatInputModule } from '@angular/material/input';
import { ownTexts } from '../../config/own-texts';
import { TourStep } from '../../tour/tour-step';
import type { ChangePassOptions } from '../auth-options';
import { AuthService } from '../auth-service';

const FIELDS = [
  {
    name: 'inputOldPass',
    id: 'auth-changepass-oldpassword',
    label: 'labelOldPass',
    autocomplete: 'current-password',
  },
  {
    name: 'inputNewPass',
    id: 'auth-changepass-newpassword',
    label: 'labelNewPass',
    autocomplete: 'new-password',
  },
  {
    name: 'inputCheckPass',
    id: 'auth-changepass-checkpassword',
    label: 'labelCheckPass',
    autocomplete: 'new-password',
  },
] as const;

type FieldName = (typeof FIELDS)[number]['name'];

@Component({
  selector: 'kel-ng-auth-change-pass-dialog',
  imports: [MatButton, MatDialogModule, MatInputModule, ReactiveFormsModule, TourStep],
  templateUrl: './change-password-dialog.html',
  styles: `
    /* Only the fields scroll, so that the buttons stay visible if the user has set a large text. */
    form {
      display: flex;
      flex-direction: column;
      min-height: 0;
    }
  `,
})
export class KelNgAuthChangePassDialog {
  readonly #auth = inject(AuthService);
  /** The employee number of the password's owner. `undefined` for the signed-in user. */
  readonly #owner = inject<string | null>(MAT_DIALOG_DATA) ?? undefined;
  readonly #errorTexts = ownTexts({
    pt: {
      missing: 'Campo obrigatório',
      tooLong: 'O tamanho máximo é',
      tooShort: 'O tamanho mínimo é',
      unchanged: 'A nova Senha não pode ser igual à anterior',
      unmatched: 'A confirmação tem de ser igual à nova',
    },
    en: {
      missing: 'This field is required',
      tooLong: 'The maximum length is',
      tooShort: 'The minimum length is',
      unchanged: 'The new password must differ from the current one',
      unmatched: 'This must match the new password',
    },
  });
  protected readonly dialogRef = inject(MatDialogRef);
  protected readonly fields = FIELDS;
  protected readonly saving = signal(false);
  readonly changePassForm = buildForm(this.options);

  /** Shows a broken rule while the user types, since that is why the confirm button is disabled. */
  protected readonly showError: ErrorStateMatcher = {
    isErrorState: (control) => !!control?.invalid && (control.touched || !isMissing(control)),
  };

  get options(): ChangePassOptions {
    return this.#auth.getChangePassOptions();
  }

  submit(): void {
    if (this.changePassForm.invalid || this.saving()) return;
    this.saving.set(true);
    const { inputOldPass, inputNewPass, inputCheckPass } = this.changePassForm.getRawValue();
    this.#auth
      .changePass(inputOldPass, inputNewPass, inputCheckPass, this.#owner)
      .subscribe((status) => {
        if (status > 0) this.dialogRef.close();
        else this.saving.set(false);
      });
  }

  getErrorMessage(name: FieldName): string {
    const control = this.changePassForm.controls[name];
    const errors = control.errors ?? {};
    const texts = this.#errorTexts();
    if (isMissing(control)) return texts.missing;
    if (errors['maxlength']) return `${texts.tooLong} ${errors['maxlength'].requiredLength}`;
    if (errors['minlength']) return `${texts.tooShort} ${errors['minlength'].requiredLength}`;
    if (errors['invalid']) return texts.unchanged;
    if (errors['unmatch']) return texts.unmatched;
    return (errors['pattern'] && this.options.patternMsg) || '';
  }

  // Public API: organisations' own screens use these.

  isInputValid(name: FieldName): boolean {
    return this.changePassForm.controls[name].valid;
  }
}

/**
 * An empty confirmation that doesn't match has both errors, since the template marks its input as
 * `required`. Then only the mismatch shows.
 */
function isMissing(control: AbstractControl): boolean {
  return control.hasError('required') && !control.hasError('unmatch');
}

function buildForm({ minLength, maxLength, pattern }: ChangePassOptions) {
  const lengths = [
    Validators.required,
    minLength ? Validators.minLength(Number(minLength)) : null,
    maxLength ? Validators.maxLength(Number(maxLength)) : null,
  ];
  const wholePattern = pattern ? Validators.pattern(`^(?:${pattern})$`) : null;

  const inputOldPass = new FormControl('', { nonNullable: true, validators: Validators.required });
  const inputNewPass = comparedWith(inputOldPass, [...lengths, wholePattern], (value, old) =>
    value && value === old ? 'invalid' : undefined,
  );
  const inputCheckPass = comparedWith(inputNewPass, lengths, (value, wanted) =>
    value === wanted ? undefined : 'unmatch',
  );
  return new FormGroup({ inputOldPass, inputNewPass, inputCheckPass });
}

/** Creates a control that is compared with `other`. If that gives no error, `ownRules` apply. */
function comparedWith(
  other: AbstractControl<string>,
  ownRules: (ValidatorFn | null)[],
  compare: (value: string, otherValue: string) => string | undefined,
): FormControl<string> {
  const own = Validators.compose(ownRules);
  const validators: ValidatorFn = (control) => {
    const error = compare(control.value, other.value);
    return error ? { [error]: true } : (own?.(control) ?? null);
  };
  const control = new FormControl('', { nonNullable: true, validators });
  other.valueChanges.subscribe(() => control.updateValueAndValidity());
  return control;
}
