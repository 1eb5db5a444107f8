import {
  ChangeDetectorRef,
  Component,
  computed,
  inject,
  input,
  viewChild,
  type DoCheck,
} from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { MatAutocompleteModule, MatAutocompleteTrigger } from '@angular/material/autocomplete';
import { MatChipGrid, MatChipInput, MatChipsModule } from '@angular/material/chips';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatIcon } from '@angular/material/icon';
import { COMMA, ENTER } from '@angular/cdk/keycodes';
import { onErrorResumeNextWith, take, type Subscription } from 'rxjs';
import { AwaitedSuggestions } from '@core/awaited-suggestions';
import { ownTexts } from '@core/config/own-texts';
import { isOfStoredRecord } from '@framework/view-config/proposals';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { LookUpInput } from '../autocomplete/look-up-input';
import { SuggestionBox } from '../autocomplete/suggestion-box';
import { requireValue, setByUser, whileBound } from '../control-binding';
import { itemsOf } from '../field-values';
import { FieldMarks } from '../marks/field-marks';

/** Several items, each as a chip. The control holds `selectedList` or "", never the typed text. */
@Component({
  selector: 'kel-ng-ui-chips-autocomplete',
  imports: [
    AwaitedSuggestions,
    MatAutocompleteModule,
    MatChipsModule,
    MatFormFieldModule,
    MatIcon,
    FieldMarks,
    KelNgValidationMsg,
    SuggestionBox,
  ],
  templateUrl: './chips-autocomplete.html',
  styleUrl: './chips-autocomplete.scss',
})
export class KelNgUiChipsAutocomplete extends LookUpInput implements DoCheck {
  /** The caller's list of the chosen items. It is changed in place. */
  readonly selectedList = input<unknown[]>();

  protected readonly chips = computed(() => this.selectedList() ?? []);
  protected readonly separators = [ENTER, COMMA];
  protected readonly texts = ownTexts({ pt: { remove: 'Remover' }, en: { remove: 'Remove' } });
  private readonly grid = viewChild(MatChipGrid);
  private readonly box = viewChild.required(MatChipInput);
  private readonly trigger = viewChild.required(MatAutocompleteTrigger);

  readonly #view = inject(ChangeDetectorRef);
  /** Stored codes whose items the whole list will give. */
  #unresolved: unknown[] = [];
  #filteredBy: unknown = '';

  constructor() {
    super();
    requireValue(this.controller, this.required);
    whileBound(
      () => ({ control: this.controller(), chips: this.chips() }),
      ({ control, chips }) => this.#start(control, chips),
    );
  }

  // The grid is not bound to the control: on every blur it would write a list of its own into it.
  ngDoCheck(): void {
    this.grid()?.updateErrorState();
  }

  #start(control: AbstractControl, chips: unknown[]): Subscription {
    const work = control.valueChanges.subscribe(() => this.#followValue(control.value));
    const stored = itemsOf(control.value);
    // Stored items are chips at once, and stay so when their look-up fails.
    chips.splice(0, Infinity, ...stored);
    const search = this.getValues();
    this.#unresolved = search ? [] : stored;
    for (const element of search ? stored : []) {
      const found = search!(element).pipe(take(1), onErrorResumeNextWith());
      work.add(found.subscribe((items) => this.#resolve(element, items)));
    }
    void this.list().ask('');
    this.#view.markForCheck();
    return work;
  }

  protected override hear(): void {
    const items = this.list().items();
    if (!items) return;
    for (const element of this.#unresolved.splice(0)) {
      this.#resolve(
        element,
        items.filter((item) => this.sameCode(item, element)),
      );
    }
  }

  #resolve(element: unknown, found: readonly unknown[]): void {
    const chips = this.chips();
    const index = chips.indexOf(element);
    if (index < 0) return;
    chips.splice(index, 1);
    const item = this.#completed(element, found);
    if (item !== undefined && !this.#isChip(item)) chips.splice(index, 0, item);
    this.controller().setValue(this.#value(), { emitEvent: false });
    this.#view.markForCheck();
  }

  #completed(element: unknown, found: readonly unknown[]): unknown {
    if (!isOfStoredRecord(this.controller())) return found.length === 1 ? found[0] : undefined;
    return found.find((item) => this.sameCode(item, element)) ?? element;
  }

  #followValue(value: unknown): void {
    const items = itemsOf(value);
    // A reset, or a list set by the screen, must show.
    this.chips().splice(0, Infinity, ...items);
    for (const item of items.length ? items : ['']) this.filter(item);
  }

  protected filter(value: unknown): void {
    this.#filteredBy = value;
    this.follow(this.termFor(value));
  }

  protected override askAnew(): void {
    this.filter('');
  }

  /** The search that follows a choice finds little but that chip: an empty box offers everyone again. */
  protected reopen(): void {
    if (this.box().empty && this.#filteredBy !== '') this.filter('');
  }

  protected override options(): unknown[] {
    return this.offered(this.#filteredBy).filter((item) => !this.#isChip(item));
  }

  protected add(item: unknown): void {
    this.chips().push(item);
    this.#emptyBox();
    setByUser(this.controller(), this.#value());
  }

  protected remove(item: unknown): void {
    const index = this.chips().indexOf(item);
    if (index < 0 || this.controller().disabled) return;
    this.chips().splice(index, 1);
    setByUser(this.controller(), this.#value());
  }

  protected endToken(): void {
    if (!this.trigger().panelOpen || !this.options().length) this.typed()?.settle();
  }

  /** Only offered items become chips. */
  override acceptInput(): boolean {
    return false;
  }

  override take(item: unknown): void {
    this.add(item);
    this.trigger().closePanel();
  }

  /** The text replaced none of the chips. */
  override takeBack(): void {
    this.#emptyBox();
    this.filter('');
  }

  #emptyBox(): void {
    this.box().clear();
    // Without this, typing the same text again would not open the panel.
    this.trigger().writeValue('');
  }

  #isChip(item: unknown): boolean {
    return this.chips().some((chip) => chip === item || this.sameCode(chip, item));
  }

  #value(): unknown[] | '' {
    return this.chips().length ? this.chips() : '';
  }
}
