import { Component, computed, effect, input, signal, untracked, viewChild } from '@angular/core';
import { ReactiveFormsModule, type AbstractControl } from '@angular/forms';
import {
  MatAutocomplete,
  MatAutocompleteModule,
  MatAutocompleteTrigger,
} from '@angular/material/autocomplete';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { ignoreElements, Subject, Subscription, switchAll, take, tap } from 'rxjs';
import { AwaitedSuggestions } from '@core/awaited-suggestions';
import { ownTexts } from '@core/config/own-texts';
import { isRecord } from '@core/is-record';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { asText } from '@framework/values/texts';
import { isOfStoredRecord } from '@framework/view-config/proposals';
import { setByUser, whileBound } from '../control-binding';
import { asSwitch, isEmpty, type ItemText } from '../field-values';
import { FieldMarks } from '../marks/field-marks';
import type { ItemSource } from './item-source';
import { LookUpInput, type ItemList } from './look-up-input';
import { SuggestionBox } from './suggestion-box';

/** A box with suggestions. The control holds the chosen item, or the text while it is being typed. */
@Component({
  selector: 'kel-ng-ui-autocomplete',
  imports: [
    AwaitedSuggestions,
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

  /** In place of `listOfValues` and `getValues`. */
  readonly source = input<ItemSource>();
  /** A text that leaves one item stands for it, once the user has left the box. */
  readonly takesOnly = input(false, { transform: asSwitch('takesOnly') });
  /** What the items depend on. A new record takes the only item by itself, but not before this. */
  readonly dependsOn = input<() => unknown>();

  protected readonly clearable = signal(false);
  protected readonly clearName = ownTexts({ pt: 'Limpar', en: 'Clear' });
  protected override readonly awaiting = computed(
    () => this.requests() > 0 || !!this.source()?.searching(),
  );
  /** What the user types is never taken for a stored value, however late the first list comes. */
  #typed = false;
  /** The value before the text that is being typed. */
  #former: unknown;
  #cleared = false;
  private readonly panel = viewChild.required(MatAutocomplete);
  private readonly trigger = viewChild.required(MatAutocompleteTrigger);

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      this.#typed = false;
      this.#former = control.value;
      this.fullList = undefined;
      const work = control.valueChanges.subscribe((value) => {
        if (!this.typedText()) this.#former = value;
      });
      if (this.source()) work.add(this.#followSource(control));
      else work.add(this.searches() ? this.#searchFor(control) : this.#filterFor(control));
      return work;
    });
    effect(() => {
      const items = this.source()?.offered(untracked(this.controller).value);
      if (items) this.offered.set(items);
    });
  }

  #followSource(control: AbstractControl): Subscription {
    const offered = () => this.source()?.offered(control.value) ?? [];
    const item = this.#startItem(control, offered());
    // What the screen keeps may be no more than the beginning of a list.
    if (item) control.setValue(item);
    return control.valueChanges.subscribe(() => this.offered.set(offered()));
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
          if (first && !this.#typed) this.#takeMatch(control);
          this.offered.set(this.matching(control.value));
        },
        complete: () => (waiting = false),
      });
      work.add(reading);
    };
    load(this.getValues() ? this.ask(control.value).pipe(take(1)) : this.ownLists());
    work.add(
      control.valueChanges.subscribe(() => {
        // After a failed start, typing is the user's way to try again.
        if (this.#typed && !this.fullList && !waiting) load(this.ask('').pipe(take(1)));
        this.offered.set(this.matching(control.value));
      }),
    );
    return work;
  }

  /** Turns a stored text or code into its item. */
  #takeMatch(control: AbstractControl): void {
    if (isEmpty(control.value) || this.isChosen(control.value)) return;
    const item = this.#startItem(control, this.matching(control.value));
    if (item !== undefined) control.setValue(item);
  }

  #searchFor(control: AbstractControl): Subscription {
    const offer = (items: readonly unknown[]) => this.offered.set((this.fullList = items));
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
    const start = (items: readonly unknown[]) => {
      const item = this.#startItem(control, items);
      covered = item ? { value: item } : undefined;
      if (item !== undefined) control.setValue(item);
      covered = undefined;
    };
    const complete = () => this.tellUnnamed(control.value);
    requests.next(
      this.ask(control.value).pipe(
        take(1),
        tap(offer),
        tap({ next: start, complete }),
        ignoreElements(),
      ),
    );
    return work;
  }

  /**
   * What the first list makes of the value that the form came with: its item, or "" for one that is
   * no more. Nothing where the value stays as it is.
   */
  #startItem(control: AbstractControl, found: readonly unknown[]): unknown {
    const { value } = control;
    const own = found.filter((item) => this.sameCode(item, value));
    if (own.length === 1) return own[0];
    const [only, ...others] = found;
    if (isOfStoredRecord(control)) return isEmpty(value) ? undefined : this.named(value, found);
    if (!only) return isEmpty(value) ? undefined : '';
    const { dependsOn } = this;
    const mayTake = isEmpty(value) ? !dependsOn() || !!dependsOn()?.() : !this.#hasCode(value);
    return others.length || !mayTake ? undefined : only;
  }

  #hasCode(value: unknown): boolean {
    return isRecord(value) && !!this.codeOf(value);
  }

  protected override failed(): boolean {
    return this.source()?.failed() ?? super.failed();
  }

  protected startTyping(): void {
    this.#typed = true;
    this.startOver();
  }

  protected override typedText(): string {
    const { value } = this.controller();
    return this.#typed && !this.acceptInput() && typeof value === 'string' ? value : '';
  }

  protected override formerChoice(): unknown {
    return this.#former;
  }

  protected override takeBack(): void {
    this.take(this.#former ?? '');
  }

  protected override take(item: unknown): void {
    this.#typed = false;
    this.clearable.set(!isEmpty(item));
    this.controller().setValue(item);
  }

  protected markChosen(): void {
    this.#typed = false;
    this.clearable.set(true);
    if (this.#cleared) this.#unmarkOptions();
  }

  protected override leave(): void {
    if (!this.takesOnly() || this.awaiting() || !this.enter()) super.leave();
  }

  protected dismiss(): void {
    this.leave();
    if (!this.acceptInput() && !this.typedText()) {
      this.clearable.set(!isEmpty(this.controller().value));
    }
  }

  protected takeEntered(): void {
    if (this.enter()) this.trigger().closePanel();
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
