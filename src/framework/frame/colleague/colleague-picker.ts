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

/** The box in the header through which a manager chooses whose records the screens show. */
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
  /** A finger has put the focus into the box, so a phone shows its keyboard. */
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
  /** The text on which Enter was pressed before its answer. If only one employee fits, they are picked. */
  protected enteredText = '';

  readonly #searches = new Subject<string>();
  #searched = '';
  #searchEnd?: Promise<void>;
  /** Everyone listed so far, by number. */
  readonly #known = new Map<string, EmployeeListItem>();
  readonly #lost = injectLostRead(() => this.#startList());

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
      if (typeof value !== 'string') return void this.choose(value).then(() => this.#letGo());
      this.#lost(false);
      this.#colab.hasSearched.set(true);
      this.#searches.next(value.trim());
    });
    // The box must not go on naming someone else.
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
    text.select();
  }

  /** Material gives the focus back to the box, and a phone's keyboard would go on covering the screen. */
  #letGo(): void {
    if (this.#isTouched) this.#host.querySelector('input')?.blur();
  }

  /**
   * The box keeps the focus once someone was picked. A click then selects their name, so that the
   * next one is typed over it.
   */
  protected selectName(text: HTMLInputElement): void {
    if (this.box.pristine) text.select();
  }

  /** Within a selection a mouse sets its cursor only after the click, and so into the name. */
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

  /** The only employee whose whole number or name stands in the box. */
  protected readonly named = (): EmployeeListItem | undefined => {
    const text = employeeKey(folded(this.nameOf(this.box.value)));
    const [only, ...others] = this.employees().filter((employee) =>
      [employeeKey(employee.cadNre), employee.nomeCompleto, this.nameOf(employee)].some(
        (name) => text && folded(name).trim() === text,
      ),
    );
    return others.length ? undefined : only;
  };

  protected drawn(): readonly EmployeeListItem[] {
    return firstOptions(this.employees(), this.named());
  }

  /** The open screen starts again for whom the user picks. */
  protected async choose({ cadNre = '' }: EmployeeListItem): Promise<void> {
    if (!sameEmployee(cadNre, this.#colab.getSelectedOrOwn())) {
      if (!(await this.#unsaved.mayLeave())) return void this.#showSelection();
      // A form that was opened while the list was still awaited is about the former employee.
      this.#dialogs.closeAll();
    }
    this.#colab.setColaborador(cadNre);
  }

  /** The text of a box that was left picks whom it names, or gives way to who is selected. */
  #settle(): void {
    const text = this.box.value;
    const isEntered = !!text && text === this.enteredText && !this.isLost();
    const [only, ...others] = this.employees().filter(({ cadNre }) => isEntered && cadNre);
    const named = typeof text === 'string' && (this.named() ?? (others.length ? undefined : only));
    // A page that hides the picker has perhaps opened a form for the former employee meanwhile.
    if (named && this.#colab.isColabAutocompleteVisble()) return void this.choose(named);
    const employee = this.#showSelection();
    const selected = this.#colab.getCurrentSelectedColaborador();
    // Where nobody is selected, a search that has found nobody gives way to the first employees.
    const isUnlisted = !employee && (!!selected || this.foundNobody());
    if (isUnlisted && selected !== this.#searched) this.#searches.next(selected);
    if (employee && !this.employees().length) this.employees.set([employee]);
    // Without an option the panel would not tell when the box is left.
    if (this.employees().length) this.foundNobody.set(false);
  }

  #showSelection(): EmployeeListItem | undefined {
    const employee = this.#known.get(employeeKey(this.#colab.getCurrentSelectedColaborador()));
    const text = this.#host.querySelector<HTMLInputElement>('input:focus');
    const isSelected = text?.selectionStart === 0 && text.selectionEnd === text.value.length;
    this.box.reset(employee ?? '', { emitEvent: false });
    // Material writes the name a moment later. It too is there to be typed over.
    if (isSelected) queueMicrotask(() => text.select());
    this.enteredText = '';
    this.#colab.selectedName.set(this.nameOf(this.box.value));
    return employee;
  }

  /** Another process or user has other employees, so the list begins anew. */
  #startList(): void {
    this.#lost(false);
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
        this.#lost(this.box.pristine && !isRefused);
        if (this.box.pristine) this.#showSelection();
        return EMPTY;
      }),
      finalize(() => (this.searching.set(false), end())),
    );
  }

  /** A list only offers. Who is selected is for the user to say. */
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
