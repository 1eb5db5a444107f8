import { Component, input, signal, viewChild } from '@angular/core';
import { ReactiveFormsModule, type AbstractControl } from '@angular/forms';
import { MatAutocomplete, MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { ignoreElements, Subject, Subscription, switchAll, take, tap } from 'rxjs';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { asText } from '@framework/values/texts';
import { setByUser, whileBound } from '../control-binding';
import { asSwitch, isEmpty, type ItemText } from '../field-values';
import { FieldMarks } from '../marks/field-marks';
import { LookUpInput, type ItemList } from './look-up-input';
import { SuggestionBox } from './suggestion-box';

/** A box with suggestions. The control holds the chosen item, or the text while it is being typed. */
@Component({
  selector: 'kel-ng-ui-autocomplete',
  imports: [
    ReactiveFormsModule,
    MatAutocompleteModule,
    MatIcon,
    MatIconButton,
    MatInputModule,
    FieldMarks,
    KelNgValidationMsg,
    SuggestionBox,
  ],
  templateUrl: './autocomplete.html',
  styleUrl: './autocomplete.scss',
})
export class KelNgUiAutocomplete extends LookUpInput {
  /** Keeps typed text that matches no item. */
  readonly acceptInput = input(false, { transform: asSwitch('acceptInput') });
  readonly showClearBtn = input(false, { transform: asSwitch('showClearBtn') });
  readonly useAvatar = input(false, { transform: asSwitch('useAvatar') });
  readonly httpServer = input('', { transform: asText });
  readonly showPictureFunction = input<ItemText>();

  protected readonly clearable = signal(false);
  /** What the user types is never taken for a stored value, however late the first list comes. */
  protected typed = false;
  /** The box was left before any list had come, so its text has yet to be settled. */
  protected leftEarly = false;
  private readonly panel = viewChild.required(MatAutocomplete);
  #cleared = false;

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      this.typed = this.leftEarly = false;
      this.fullList = undefined;
      return this.searches() ? this.#searchFor(control) : this.#filterFor(control);
    });
  }

  #filterFor(control: AbstractControl): Subscription {
    const work = new Subscription();
    let waiting = false;
    const load = (lists: ItemList) => {
      waiting = true;
      const reading = lists.subscribe({
        next: (items) => {
          const first = !this.fullList;
          this.fullList = items;
          if (first && !this.typed) this.#takeMatch(control);
          this.offered.set(this.matching(control.value));
          if (this.leftEarly) this.settle();
        },
        complete: () => (waiting = false),
      });
      work.add(reading);
    };
    load(this.getValues() ? this.ask(control.value).pipe(take(1)) : this.ownLists());
    work.add(
      control.valueChanges.subscribe(() => {
        // After a failed start, typing is the user's way to try again.
        if (this.typed && !this.fullList && !waiting) load(this.ask('').pipe(take(1)));
        this.offered.set(this.matching(control.value));
      }),
    );
    return work;
  }

  /** Turns a stored text or code into its item. */
  #takeMatch(control: AbstractControl): void {
    if (isEmpty(control.value) || this.isChosen(control.value)) return;
    const found = this.matching(control.value);
    if (found.length <= 1) control.setValue(found[0] ?? '');
  }

  #searchFor(control: AbstractControl): Subscription {
    const offer = (items: readonly unknown[]) => {
      this.offered.set((this.fullList = items));
      if (this.leftEarly) this.settle();
    };
    const requests = new Subject<ItemList>();
    const work = requests.pipe(switchAll()).subscribe(offer);
    // The value that the start request answers for. Only another one is worth a second request.
    let covered: { value: unknown } | undefined = { value: control.value };
    work.add(
      control.valueChanges.subscribe(() => {
        if (covered && covered.value === control.value) return;
        covered = undefined;
        requests.next(this.ask(this.termFor(control.value)));
      }),
    );
    const takeOnlyItem = (items: readonly unknown[]) => {
      covered = items.length === 1 ? { value: items[0] } : undefined;
      if (items.length <= 1) control.setValue(items[0] ?? '');
      covered = undefined;
    };
    requests.next(
      this.ask(control.value).pipe(take(1), tap(offer), tap(takeOnlyItem), ignoreElements()),
    );
    return work;
  }

  protected markChosen(): void {
    this.clearable.set(true);
    if (this.#cleared) this.#unmarkOptions();
  }

  /** Typed text becomes the offered item whose code it spells, or goes. */
  protected settle(): void {
    this.leftEarly = this.typed && !this.fullList;
    if (this.acceptInput() || !this.fullList) return;
    const control = this.controller();
    const code = this.codeOf(control.value).toLowerCase();
    // A whole item stays even where the list lacks it: looking in must not erase a stored value.
    const found = this.isChosen(control.value)
      ? control.value
      : this.offered().find((item) => code && this.codeOf(item).toLowerCase() === code);
    this.clearable.set(!!found);
    if (control.value !== (found ?? '')) control.setValue(found ?? '');
  }

  protected clear(): void {
    this.#cleared = true;
    this.#unmarkOptions();
    this.clearable.set(false);
    setByUser(this.controller(), '');
  }

  #unmarkOptions(): void {
    this.panel().options.forEach((option) => option.deselect(false));
  }

  protected pictureOf(item: unknown): string | null {
    const path = asText(this.showPictureFunction()?.(item));
    return path ? `url(${JSON.stringify(this.httpServer() + path)})` : null;
  }
}
