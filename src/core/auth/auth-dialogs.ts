import { inject, Injector, runInInjectionContext, type Type } from '@angular/core';
import type { MatDialogConfig } from '@angular/material/dialog';

export const LOGIN_DIALOG_ID = 'loginDialog';

const FORM: MatDialogConfig = { width: '500px', autoFocus: false, disableClose: true };

/**
 * Opens the dialogs of signing in. Each loads only then, with the dialog service, so that the
 * sign-in page stays light. One that is open already is not opened again, and gives nothing.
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
    /**
     * Fetches the sign-in dialog's code ahead: the server has it no more once a new version is up.
     */
    fetchLogin: () => Promise.all([loadDialogs(), loginDialog()]),
    /** Every dialog, not only these. */
    closeAll: async () => (await loadDialogs()).closeAll(),
    login: () =>
      open(LOGIN_DIALOG_ID, loginDialog(), {
        width: '30%',
        minWidth: 'min(328px, 100vw)',
        panelClass: 'login-interface',
      }),
    /** `data`: whose password it is, unless the signed-in user's. */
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
