import { InputModalityDetector } from '@angular/cdk/a11y';
import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { catchError, defer, EMPTY, filter, finalize, merge, Subject, switchMap } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { AwaitedSuggestions } from '@core/awaited-suggestions';
import { ownTexts } from '@core/config/own-texts';
import { firstOptions, MORE_OPTIONS } from '@core/first-options';
import { ReadFailure } from '@core/http/read-failure';
import { injectDialog } from '@core/inject-dialog';
import { injectLostRead } from '@core/lost-read';
import { afterTheOthers } from '@core/next-turn';
import { UnsavedForms } from '@core/unsaved-forms';
import { employeeKey, sameEmployee } from '@framework/values/employee-number';
import { folded } from '@framework/values/texts';
import type { EmployeeListItem } from './employee-list-item';
import { KelColaboradorService } from './colleague-service';

/** The search box in the header. Here, managers select the employee whose data the screens show. */
@Component({
  selector: 'kel-colaborador',
  imports: [AwaitedSuggestions, MatAutocompleteModule, MatIcon, MatIconButton, ReactiveFormsModule],
  templateUrl: './colleague-picker.html',
  styleUrl: './colleague-picker.scss',
})
export class KelColaborador {
  readonly #colab = inject(KelColaboradorService);
  readonly #auth = inject(AuthService);
  readonly #dialogs = injectDialog();
  readonly #unsaved = inject(UnsavedForms);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #presses = inject(InputModalityDetector);
  /** Whether the box got the focus by a tap, so that a phone shows its keyboard. */
  #isTouched = false;

  readonly label = input('');
  readonly noData = input('');

  /** Dirty while the user types in it. */
  protected readonly box = new FormControl<EmployeeListItem | string>('', { nonNullable: true });
  protected readonly loaded = signal(false);
  protected readonly employees = signal<EmployeeListItem[]>([]);
  protected readonly foundNobody = signal(false);
  /** The latest search failed, and the list is still that of an earlier text. */
  protected readonly isLost = signal(false);
  protected readonly canClear = computed(() => !!this.#colab.getCurrentSelectedColaborador());
  protected readonly clearName = ownTexts({ pt: 'Limpar', en: 'Clear' });
  protected readonly more = ownTexts(MORE_OPTIONS);
  protected readonly searching = signal(false);
  /**
   * The text for which the user pressed Enter before the reply came. If the reply has only one
   * employee, that one is selected.
   */
  protected enteredText = '';

  readonly #searches = new Subject<string>();
  #searched = '';
  #searchEnd?: Promise<void>;
  /** Everyone listed so far, by number. */
  readonly #known = new Map<string, EmployeeListItem>();
  readonly #retryListIf = injectLostRead(() => this.#startList());

  constructor() {
    this.#searches
      .pipe(
        switchMap((text) => this.#search(text)),
        takeUntilDestroyed(),
      )
      .subscribe(({ lista }) => this.#offer(lista));

    const newUser = this.#auth.getAuthUserChange().pipe(filter((user) => user.userId > -1));
    merge(newUser, this.#colab.getWfProcObserver())
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.#startList());
    this.#startList();

    this.box.valueChanges.pipe(takeUntilDestroyed()).subscribe((value) => {
      if (typeof value !== 'string')
        return void this.choose(value).then(() => this.#hideKeyboard());
      this.#retryListIf(false);
      this.#colab.hasSearched.set(true);
      this.#searches.next(value.trim());
    });
    // Screens select employees too: for example, `setWfProc` selects the user again.
    this.#colab
      .getSelectedColaborador()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.#showSelection());
  }

  protected nameOf(value: EmployeeListItem | string | null): string {
    return value && typeof value === 'object'
      ? `${value.cadNre} - ${value.nomeCompleto}`
      : (value ?? '');
  }

  protected photoOf({ foto }: EmployeeListItem): string {
    return `url(${JSON.stringify(foto)})`;
  }

  protected enter(text: HTMLInputElement): void {
    this.#isTouched = this.#presses.mostRecentModality === 'touch';
    // The user may only have been in another window, with a half-typed name.
    if (this.box.pristine || typeof this.box.value !== 'string') text.select();
  }

  /** Hides a phone's keyboard after a choice, since Material returns the focus to the box. */
  #hideKeyboard(): void {
    if (this.#isTouched) this.#host.querySelector('input')?.blur();
  }

  /**
   * The box keeps the focus after a choice. A click then selects the name in it, so that the user
   * can type another one over it.
   */
  protected selectName(text: HTMLInputElement): void {
    if (this.box.pristine) text.select();
  }

  /**
   * Unselects the text when the mouse is pressed. Otherwise the browser would do so after the click,
   * and undo what `selectName` does.
   */
  protected unselect({ button }: MouseEvent, text: HTMLInputElement): void {
    if (!button && this.box.pristine) text.setSelectionRange(0, 0);
  }

  protected leaveSearch(): void {
    this.box.markAsPristine();
    if (this.searching()) this.#colab.search = this.#searchEnd;
    else this.#settle();
  }

  protected async clear(): Promise<void> {
    if (!(await this.#unsaved.mayLeave())) return;
    this.#colab.clear();
    this.#searches.next('');
  }

  /** The employee whose full number or name is in the box, if there's only one. */
  protected readonly named = (): EmployeeListItem | undefined => {
    const text = employeeKey(folded(this.nameOf(this.box.value)));
    const [only, ...others] = this.employees().filter((employee) =>
      [employeeKey(employee.cadNre), employee.nomeCompleto, this.nameOf(employee)].some(
        (name) => text && folded(name).trim() === text,
      ),
    );
    return others.length ? undefined : only;
  };

  protected shownEmployees(): readonly EmployeeListItem[] {
    return firstOptions(this.employees(), this.named());
  }

  /** Selects an employee. The open screen then starts again for them. */
  protected async choose({ cadNre = '' }: EmployeeListItem): Promise<void> {
    if (!sameEmployee(cadNre, this.#colab.getSelectedOrOwn())) {
      if (!(await this.#unsaved.mayLeave())) return void this.#showSelection();
      // Close forms that were opened during the search: they're about the previous employee.
      this.#dialogs.closeAll();
    }
    this.#colab.setColaborador(cadNre);
  }

  /** Selects the employee that the text names. If there's none, shows the selected one again. */
  #settle(): void {
    const text = this.box.value;
    const isEntered = !!text && text === this.enteredText && !this.isLost();
    const [only, ...others] = this.employees().filter(({ cadNre }) => isEntered && cadNre);
    const named = typeof text === 'string' && (this.named() ?? (others.length ? undefined : only));
    // If a page has hidden the picker, keep the selection: the page may have opened a form for it.
    if (named && this.#colab.isColabAutocompleteVisble()) return void this.choose(named);
    const employee = this.#showSelection();
    const selected = this.#colab.getCurrentSelectedColaborador();
    // Look up the selected employee if they aren't known yet. If nobody is selected, replace an
    // empty result by the first employees.
    const isUnlisted = !employee && (!!selected || this.foundNobody());
    if (isUnlisted && selected !== this.#searched) this.#searches.next(selected);
    if (employee && !this.employees().length) this.employees.set([employee]);
    // Keep the option "nobody found" if it's the only one: an empty panel wouldn't emit `closed`, so
    // `leaveSearch` wouldn't run.
    if (this.employees().length) this.foundNobody.set(false);
  }

  #showSelection(): EmployeeListItem | undefined {
    const employee = this.#known.get(employeeKey(this.#colab.getCurrentSelectedColaborador()));
    const text = this.#host.querySelector<HTMLInputElement>('input:focus');
    const isSelected = text?.selectionStart === 0 && text.selectionEnd === text.value.length;
    this.box.reset(employee ?? '', { emitEvent: false });
    // Material writes the new name a moment later. Select that too, for the user to type over it.
    if (isSelected) queueMicrotask(() => text.select());
    this.enteredText = '';
    this.#colab.selectedName.set(this.nameOf(this.box.value));
    return employee;
  }

  /** Reads the list anew, since another approval process or user has other employees. */
  #startList(): void {
    this.#retryListIf(false);
    this.employees.set([]);
    this.#searches.next(this.#auth.getAuthUser().userCode);
  }

  #search(text: string) {
    const own = this.#auth.getAuthUser().userCode;
    // Some organisations have letters in their employees' numbers.
    const userCode = /^\d+$/.test(own) ? parseInt(own, 10) : own;
    let end: () => void;
    this.#searchEnd = new Promise((resolve) => (end = resolve));
    this.#searched = text;
    this.searching.set(true);
    return defer(() => this.#colab.getColaboradores(userCode, text)).pipe(
      afterTheOthers(),
      catchError((failure: unknown) => {
        this.isLost.set(true);
        const isRefused = failure instanceof ReadFailure && failure.reply?.status === 0;
        this.#retryListIf(this.box.pristine && !isRefused);
        if (this.box.pristine) this.#showSelection();
        return EMPTY;
      }),
      finalize(() => (this.searching.set(false), end())),
    );
  }

  /**
   * Lists the employees that the server has found. If the user has already left the box, also
   * selects the one that its text names.
   */
  #offer(employees: EmployeeListItem[]): void {
    for (const employee of employees) this.#known.set(employeeKey(employee.cadNre), employee);
    this.employees.set(employees);
    this.searching.set(false);
    this.loaded.set(true);
    this.foundNobody.set(!employees.length);
    this.isLost.set(false);
    if (this.box.pristine) this.#settle();
  }
}
