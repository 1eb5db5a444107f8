import type { AbstractControl } from '@angular/forms';

/** What is hidden of the employee's own account doesn't go out beside another one that they type. */
export function followAccount(typed: AbstractControl, hidden: AbstractControl): void {
  const [own, itsPart] = [typed.value, hidden.value];
  typed.valueChanges.subscribe((account) => hidden.setValue(account === own ? itsPart : ''));
}
