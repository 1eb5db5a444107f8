import { Component, computed, inject } from '@angular/core';
import { AuthService } from '@core/auth/auth-service';
import { sameEmployee } from '@framework/values/employee-number';
import { KelColaboradorService } from './colleague-service';

/**
 * Shows the name of the employee that a form is about, for places without the employee picker.
 * Shows the user's own name only if the form could be taken for a colleague's: after a search for
 * one, or while one is selected.
 */
@Component({
  selector: 'colleague-name',
  template: '{{ name() }}',
  styles: ':host { font: var(--mat-sys-body-medium) }',
})
export class ColleagueName {
  readonly #colleagues = inject(KelColaboradorService);
  readonly #auth = inject(AuthService);

  protected readonly name = computed(() => {
    const subject = this.#colleagues.formSubject();
    const employee = subject?.employee ?? this.#colleagues.getSelectedOrOwn();
    const { userCode, loginName } = this.#auth.getAuthUser();
    const isOwn = sameEmployee(employee, userCode);
    if (isOwn && !subject && !this.#colleagues.hasSearched()) return '';
    const name = subject ? subject.name : this.#colleagues.selectedName();
    return name || (isOwn && loginName) || employee;
  });
}
