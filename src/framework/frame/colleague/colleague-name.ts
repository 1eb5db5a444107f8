import { Component, computed, inject } from '@angular/core';
import { AuthService } from '@core/auth/auth-service';
import { sameEmployee } from '@framework/values/employee-number';
import { KelColaboradorService } from './colleague-service';

/**
 * Says whom a form is about, where the picker is hidden. The user is named only after having looked
 * for others.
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
