import { inject, Injector, runInInjectionContext, type Type } from '@angular/core';
import type { MatDialogConfig } from '@angular/material/dialog';

export const LOGIN_DIALOG_ID = 'loginDialog';

const FORM: MatDialogConfig = { width: '500px', autoFocus: false, disableClose: true };

/**
 * Opens the dialogs for signing in, changing the password and switching users. To keep the sign-in
 * page small, the dialog service and each dialog's code load only when needed. If the dialog is
 * already open, the call resolves to `undefined`.
 */
export function injectAuthDialogs() {
  const injector = inject(Injector);

  async function loadDialogs() {
    return runInInjectionContext(injector, (await import('../inject-dialog')).injectDialog);
  }

  async function open<T>(id: string, loading: Promise<Type<T>>, config = FORM) {
    const [dialogs, component] = await Promise.all([loadDialogs(), loading]);
    return dialogs.isOpen(id) ? undefined : dialogs.open<T, boolean>(component, { id, ...config });
  }

  const loginDialog = () =>
    import('./sign-in/sign-in-dialog').then((m) => m.KelKelNgAuthLoginDialog);

  return {
    /** Loads the sign-in dialog's code early: a new version may remove it from the server. */
    fetchLogin: () => Promise.all([loadDialogs(), loginDialog()]),
    /** Also closes the dialogs that other code has opened. */
    closeAll: async () => (await loadDialogs()).closeAll(),
    login: () =>
      open(LOGIN_DIALOG_ID, loginDialog(), {
        width: '30%',
        minWidth: 'min(328px, 100vw)',
        panelClass: 'login-interface',
      }),
    /** `data`: the employee number of the password's owner, by default the signed-in user. */
    changePass: (data?: string) =>
      open(
        'changePassDialog',
        import('./change-password/change-password-dialog').then((m) => m.KelNgAuthChangePassDialog),
        { ...FORM, data },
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
