import { Component, computed, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { AwaitedSuggestions } from '../../awaited-suggestions';
import { ownTexts } from '../../config/own-texts';
import { firstOptions, MORE_OPTIONS } from '../../first-options';
import { TourStep } from '../../tour/tour-step';
import type { AuthUser } from '../auth-user';
import { UserAvatar } from '../user-avatar';
import type { KelNgAuthSuperBase } from './identity-switch-base';

/** The field in which the user chooses whom to act for. */
@Component({
  selector: 'kel-user-picker-field',
  imports: [
    AwaitedSuggestions,
    MatAutocompleteModule,
    MatIcon,
    MatIconButton,
    MatInputModule,
    ReactiveFormsModule,
    TourStep,
    UserAvatar,
  ],
  templateUrl: './user-picker-field.html',
  styles: `
    mat-form-field {
      width: 100%;
    }
    .option {
      --size: 30px;

      display: flex;
      align-items: center;
      gap: var(--kel-space-3);
    }
  `,
})
export class UserPickerField {
  readonly picker = input.required<KelNgAuthSuperBase>();

  protected readonly id = computed(() => `auth-${this.picker().kind}-user`);
  protected readonly texts = ownTexts({
    pt: { clear: 'Limpar', pick: 'Escolha um utilizador da lista.', more: MORE_OPTIONS.pt },
    en: { clear: 'Clear', pick: 'Pick a user from the list.', more: MORE_OPTIONS.en },
  });
  protected readonly first = firstOptions<AuthUser>;

  protected readonly display = (value: AuthUser | string | null): string =>
    typeof value === 'string' ? value : (this.picker().displayAspect(value ?? undefined) ?? '');

  /** Selects the picked user's name in the box, so that typing replaces it. */
  protected selectName(box: HTMLInputElement): void {
    if (typeof this.picker().form.controls.inputUser.value !== 'string') box.select();
  }

  /** Picks the user whom the typed text names, when the box loses the focus. */
  protected takeNamed(): void {
    const user = this.picker().selectedUser();
    if (user) this.take(user);
  }

  protected take(user: AuthUser): void {
    this.picker().form.controls.inputUser.setValue(user);
    this.picker().setSelectedUser(user);
  }
}
