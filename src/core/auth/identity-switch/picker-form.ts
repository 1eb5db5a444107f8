import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import type { Observable } from 'rxjs';
import { TourStep } from '../../tour/tour-step';
import type { AuthUser } from '../auth-user';
import { KelNgAuthSuperBase } from './identity-switch-base';
import { UserPickerField } from './user-picker-field';

// Public API: organisations' own screens use these.

export const PICKER_FORM_PARTS = [
  MatButton,
  ReactiveFormsModule,
  TourStep,
  UserPickerField,
] as const;

/** The picker inside an organisation's own screen, with a button to return to the real user. */
@Component({ template: '' })
export abstract class PickerForm extends KelNgAuthSuperBase {
  submit(): void {
    this.goHomeAfter(this.switchToSelected());
  }

  protected goHomeAfter(call: Observable<AuthUser> | undefined): void {
    call?.subscribe(({ userId }) => {
      if (userId >= 0) void this.router.navigateByUrl(this.auth.getAuthOptionsVal('onLoginUrl'));
    });
  }
}
