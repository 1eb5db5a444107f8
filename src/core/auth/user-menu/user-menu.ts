import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  inject,
  DestroyRef,
  effect,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule, MatMenuTrigger } from '@angular/material/menu';
import { ConfigService } from '../../config/config-service';
import { TourStep } from '../../tour/tour-step';
import { AccountActions, type AccountEntry } from '../account-actions';
import { UserAvatar } from '../user-avatar';

/**
 * The user menu in the top bar. In the phone app, most of its actions are on the profile page
 * instead.
 */
@Component({
  selector: 'kel-ng-auth-opts',
  imports: [MatIcon, MatMenuModule, NgTemplateOutlet, TourStep, UserAvatar],
  templateUrl: './user-menu.html',
  styleUrl: './user-menu.scss',
})
export class KelNgAuthOpts extends AccountActions {
  readonly #destroyRef = inject(DestroyRef);
  readonly isMobile = inject(ConfigService).isAppMobile();

  /**
   * While `true`, doesn't check yet whether the user may act for others: the first screen needs the
   * network.
   */
  readonly waits = input(false);

  protected readonly trigger = viewChild(MatMenuTrigger);
  protected readonly entries = computed((): AccountEntry[] => {
    if (!this.isMobile) return this.accountEntries();
    const label = this.options.labelProfile;
    return [
      {
        id: 'auth-opts-user-profile',
        label,
        icon: 'person',
        run: () => this.profile(),
        opens: true,
      },
    ];
  });

  constructor() {
    super();
    effect(() => {
      if (!this.waits()) untracked(() => this.getAssessoriaUsers());
    });
  }

  getAssessoriaUsers(): void {
    this.auth
      .getAssessoriaUsers('')
      .pipe(takeUntilDestroyed(this.#destroyRef))
      .subscribe((users) => this.auth.updateAuthUser({ hasAssessoriaAccess: users.length > 0 }));
  }

  profile(): void {
    void this.router.navigateByUrl(this.options.onLoginUrl.replace(/\/?$/, '/profile'));
  }

  protected offersChangePass(): boolean {
    return String(this.user.changePass) === '1';
  }

  /** Replaces Material's arrow keys, which skip entries from other components' templates. */
  protected moveFocus(event: KeyboardEvent, list: HTMLElement): void {
    const items = [...list.querySelectorAll<HTMLElement>('[role=menuitem]')];
    const at = items.indexOf(event.target as HTMLElement);
    const next = { ArrowDown: (at + 1) % items.length, ArrowUp: at - 1, Home: 0, End: -1 }[
      event.key
    ];
    if (next === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    items.at(next)?.focus();
  }
}
