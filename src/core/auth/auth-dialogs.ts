import { inject, Injector, runInInjectionContext, type Type } from '@angular/core';
import type { MatDialogConfig } from '@angular/material/dialog';
import { LOGIN_DIALOG_ID } from './auth-service';

const FORM: MatDialogConfig = { width: '500px', autoFocus: false, disableClose: true };

/**
 * Opens the dialogs of signing in. Each loads only then, with the dialog service, so that the
 * sign-in page stays light. One that is open already is not opened again, and gives nothing.
 */
export function injectAuthDialogs() {
  const injector = inject(Injector);

  async function open<T>(id: string, loading: Promise<Type<T>>, config = FORM) {
    const [{ injectDialog }, component] = await Promise.all([import('../inject-dialog'), loading]);
    const dialogs = runInInjectionContext(injector, injectDialog);
    return dialogs.isOpen(id) ? undefined : dialogs.open<T, boolean>(component, { id, ...config });
  }

  return {
    login: () =>
      open(
        LOGIN_DIALOG_ID,
        import('./sign-in/sign-in-dialog').then((m) => m.KelKelNgAuthLoginDialog),
        { width: '30%', minWidth: 'min(328px, 100vw)', panelClass: 'login-interface' },
      ),
    changePass: () =>
      open(
        'changePassDialog',
        import('./change-password/change-password-dialog').then((m) => m.KelNgAuthChangePassDialog),
      ),
    superUser: () =>
      open(
        'superUserDialog',
        import('./identity-switch/super-user-dialog').then((m) => m.KelNgAuthSuperDialog),
      ),
    assessoria: () =>
      open(
        'assessoriaDialog',
        import('./identity-switch/assessoria-dialog').then((m) => m.KelKelNgAuthAssessoriaDialog),
      ),
  };
}
