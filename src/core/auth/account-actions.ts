import { computed, Directive, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { Observable } from 'rxjs';
import { UnsavedForms } from '../unsaved-forms';
import { injectAuthDialogs } from './auth-dialogs';
import type { AuthOptions } from './auth-options';
import { AuthService } from './auth-service';
import type { AuthUser } from './auth-user';

export interface AccountEntry {
  /** The entry's element id, and its step in a guided tour. */
  id: string;
  label: string;
  icon: string;
  run(): void;
  /** A guided tour may run this entry, since it only opens a page or dialog. */
  opens?: boolean;
}

/** The account actions that the user menu and the profile page share. */
@Directive()
export abstract class AccountActions {
  protected readonly auth = inject(AuthService);
  protected readonly router = inject(Router);
  readonly #unsaved = inject(UnsavedForms);
  readonly #dialogs = injectAuthDialogs();

  get user(): AuthUser {
    return this.auth.getAuthUser();
  }

  get options(): AuthOptions {
    return this.auth.getAuthOptions();
  }

  get menuTemplates() {
    return this.auth.getMenuTemplates();
  }

  protected readonly actsForAnother = computed(() => {
    const assessorId = Number(this.user.assessorId);
    return !!assessorId && assessorId !== Number(this.user.userId);
  });

  protected readonly accountEntries = computed((): AccountEntry[] => {
    const { user, options } = this;
    const isSuper = !!Number(user.superId);
    const mayAssist = user.hasAssessoriaAccess && !isSuper;
    return [
      user.hasSuperAccess && {
        id: 'auth-opts-user-super',
        label: options.labelSuper,
        icon: 'switch_account',
        run: () => this.superUser(),
        opens: true,
      },
      // This leads back to the real user. Don't require `hasSuperAccess` for it: that's now the
      // right of the user they act as, who rarely has it.
      isSuper && {
        id: 'auth-opts-user-unsuper',
        label: options.labelUnSuper,
        icon: 'undo',
        run: () => this.unSuper(),
      },
      this.offersChangePass() && {
        id: 'auth-opts-user-changepass',
        label: options.labelChangePass,
        icon: 'lock',
        run: () => this.changePass(),
        opens: true,
      },
      mayAssist &&
        Number(user.userId) === Number(user.assessorId) && {
          id: 'auth-opts-assessoriar',
          label: options.labelAssessoria,
          icon: 'supervisor_account',
          run: () => this.assessoriar(),
          opens: true,
        },
      !isSuper &&
        this.actsForAnother() && {
          id: 'auth-opts-assessoria-exit',
          label: options.labelAssessoriaExit,
          icon: 'undo',
          run: () => this.assessoriaExist(),
        },
    ].filter((entry) => !!entry);
  });

  superUser(): void {
    void this.#dialogs.superUser();
  }

  unSuper(): void {
    this.#leaveIfSignedOut(this.auth.superUser(this.user));
  }

  changePass(): void {
    void this.#dialogs.changePass();
  }

  assessoriar(): void {
    void this.#dialogs.assessoria();
  }

  assessoriaExist(): void {
    this.#leaveIfSignedOut(this.auth.assessoriar(this.user, true));
  }

  async logout(): Promise<void> {
    if (await this.#unsaved.mayLeave()) this.#leaveIfSignedOut(this.auth.logout());
  }

  protected abstract offersChangePass(): boolean;

  #leaveIfSignedOut(call: Observable<AuthUser>): void {
    call.subscribe(
      ({ userId }) => userId < 0 && this.router.navigateByUrl(this.options.onLogoutUrl),
    );
  }
}
