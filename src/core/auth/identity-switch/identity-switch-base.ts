import { Component, DestroyRef, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators, type ValidatorFn } from '@angular/forms';
import { Router } from '@angular/router';
import { debounceTime, filter, map, Subject, switchMap, tap, type Observable } from 'rxjs';
import { ownTexts } from '../../config/own-texts';
import type { SuperOptions } from '../auth-options';
import { AuthService } from '../auth-service';
import type { AuthUser, AuthUserList } from '../auth-user';

const TYPING_PAUSE = 500;

/** Only a picked user is valid. A typed text counts as no choice. */
const isPicked: ValidatorFn = ({ value }) =>
  typeof value === 'string' ? { required: true } : null;

/**
 * Picks a user to act as. By default, it offers the active users, and switches with `superUser`.
 */
@Component({ selector: 'kel-ng-auth-super-base', template: '' })
export class KelNgAuthSuperBase implements OnInit {
  protected readonly auth = inject(AuthService);
  protected readonly router = inject(Router);
  readonly #destroyRef = inject(DestroyRef);
  readonly #searches = new Subject<string>();
  #typed = '';
  readonly #required = ownTexts({ pt: 'Seleção obrigatória', en: 'A choice is required' });

  /**
   * Decides which users are offered, and how to switch. Also part of the elements' ids and tour
   * steps, such as "auth-super-submit".
   */
  readonly kind: 'super' | 'assessoria' = 'super';
  readonly form = new FormGroup({
    inputUser: new FormControl<string | AuthUser>('', {
      nonNullable: true,
      validators: [Validators.required, isPicked],
    }),
  });
  readonly usersList = signal<AuthUserList>([]);
  readonly selectedUser = signal<AuthUser | undefined>(undefined);
  readonly hideClearBtn = signal(true);
  /** True until the search for the typed text ends. */
  readonly searching = signal(false);
  /** True if the latest search has failed: the list is then still that of an earlier search. */
  readonly isLost = signal(false);

  get options(): SuperOptions {
    return this.auth.getSuperOptions();
  }

  ngOnInit(): void {
    this.#searches
      .pipe(
        switchMap((search) => {
          const [former, users] =
            this.kind === 'super'
              ? [this.auth.getUsersList(), this.auth.getActiveUsers(search)]
              : [this.auth.getAssessoriaUsersList(), this.auth.getAssessoriaUsers(search)];
          return users.pipe(
            tap((list) => {
              this.searching.set(search !== this.#typed);
              this.isLost.set(list === former);
            }),
          );
        }),
        takeUntilDestroyed(this.#destroyRef),
      )
      .subscribe((users) => {
        this.usersList.set(users);
        const named = users.filter((user) => this.#isNamed(user));
        // Don't select anyone from an earlier search's list: it may lack a second user with the
        // same name.
        const isAnswer = !this.searching() && !this.isLost();
        if (isAnswer && named.length === 1) this.selectedUser.set(named[0]);
      });
    this.getUsersList();

    this.form.controls.inputUser.valueChanges
      .pipe(
        filter((value) => typeof value === 'string'),
        map((text) => text.trim()),
        // Deselect the user. Otherwise, confirming would switch to someone whom the field no longer
        // shows.
        tap((text) => {
          this.selectedUser.set(undefined);
          this.#typed = text;
          this.searching.set(true);
        }),
        debounceTime(TYPING_PAUSE),
        takeUntilDestroyed(this.#destroyRef),
      )
      .subscribe((text) => this.getUsersList(text));
    this.finishStart();
  }

  getUsersList(search = ''): void {
    this.#searches.next(search);
  }

  optionAspect(user?: AuthUser): string | undefined {
    return user && fillAspect(this.options.optionAspectAC, user);
  }

  displayAspect(user?: AuthUser): string | undefined {
    return user && fillAspect(this.options.displayAspectAC, user);
  }

  setSelectedUser(user: AuthUser): void {
    this.selectedUser.set(user);
    this.hideClearBtn.set(false);
  }

  clear(): void {
    this.form.controls.inputUser.setValue('');
    this.hideClearBtn.set(true);
  }

  getErrorMessage(): string {
    return this.form.controls.inputUser.hasError('required') ? this.#required() : '';
  }

  protected finishStart(): void {}

  /** Whether the typed text is the user's number or name, or both as the list shows them. */
  #isNamed(user: AuthUser): boolean {
    const text = this.form.controls.inputUser.value;
    // The value isn't a text if a user has been picked since the list was requested.
    if (typeof text !== 'string' || !text.trim()) return false;
    const names = [user.userCode, user.loginName, this.optionAspect(user) ?? ''];
    return names.some(
      (name) => !name.trim().localeCompare(text.trim(), undefined, { sensitivity: 'base' }),
    );
  }

  /** Returns `undefined` if no user is selected. */
  protected switchToSelected(): Observable<AuthUser> | undefined {
    const user = this.selectedUser();
    if (!user) return undefined;
    return this.kind === 'super' ? this.auth.superUser(user) : this.auth.assessoriar(user, false);
  }

  // Public API: organisations' own screens use these.

  isInputValid(name: string): boolean {
    return !!this.form.get(name)?.valid;
  }
}

function fillAspect(aspect: string | undefined, { userCode, loginName }: AuthUser): string {
  return (aspect ?? '').replace(/#([CN])#/gi, (_, mark: string) =>
    mark.toUpperCase() === 'C' ? userCode : loginName,
  );
}
