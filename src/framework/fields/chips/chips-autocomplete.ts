import { ChangeDetectorRef, Component, computed, inject, input, viewChild } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatChipGrid, MatChipsModule } from '@angular/material/chips';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatIcon } from '@angular/material/icon';
import { COMMA, ENTER } from '@angular/cdk/keycodes';
import { onErrorResumeNextWith, take, type Subscription } from 'rxjs';
import { AwaitedSuggestions } from '@core/awaited-suggestions';
import { ownTexts } from '@core/config/own-texts';
import { RepeatedPresses } from '@core/presses';
import { isOfStoredRecord } from '@framework/view-config/proposals';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { LookUpInput } from '../autocomplete/look-up-input';
import { SuggestionBox } from '../autocomplete/suggestion-box';
import { setByUser, whileBound } from '../control-binding';
import { isEmpty, itemsOf } from '../field-values';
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
export class KelNgUiChipsAutocomplete extends LookUpInput {
  /** The caller's list of the chosen items. It is changed in place. */
  readonly selectedList = input<unknown[]>();

  protected readonly chips = computed(() => this.selectedList() ?? []);
  protected readonly separators = [ENTER, COMMA];
  protected readonly texts = ownTexts({ pt: { remove: 'Remover' }, en: { remove: 'Remove' } });
  protected override readonly frame = viewChild(MatChipGrid);

  readonly #view = inject(ChangeDetectorRef);
  readonly #presses = inject(RepeatedPresses);
  /** Stored codes, to be replaced by their items once the whole list has loaded. */
  #unresolved: unknown[] = [];

  constructor() {
    super();
    whileBound(
      () => ({ control: this.controller(), chips: this.chips() }),
      ({ control, chips }) => this.#start(control, chips),
    );
  }

  #start(control: AbstractControl, chips: unknown[]): Subscription {
    const work = control.valueChanges.subscribe(() => {
      // Shows a value that the screen has set or reset.
      chips.splice(0, Infinity, ...itemsOf(control.value));
      this.ask();
    });
    const stored = itemsOf(control.value);
    // Stored items show as chips at once, and stay even if their look-up fails.
    chips.splice(0, Infinity, ...stored);
    const search = this.getValues();
    this.#unresolved = search ? [] : stored;
    for (const element of search ? stored : []) {
      const found = search!(element).pipe(take(1), onErrorResumeNextWith());
      work.add(found.subscribe((items) => this.#resolve(element, items)));
    }
    this.ask();
    this.#view.markForCheck();
    return work;
  }

  protected override completeValue(): void {
    const items = this.list().items();
    if (!items) return;
    for (const element of this.#unresolved.splice(0)) {
      this.#resolve(
        element,
        items.filter((item) => this.names.sameCode(item, element)),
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
    // Without an event, which would make this field search again. But the form needs to know of the
    // change.
    this.controller().setValue(this.#value(), { emitEvent: false });
    this.controller().parent?.updateValueAndValidity();
    this.#view.markForCheck();
  }

  #completed(element: unknown, found: readonly unknown[]): unknown {
    if (!isOfStoredRecord(this.controller())) return found.length === 1 ? found[0] : undefined;
    return found.find((item) => this.names.sameCode(item, element)) ?? element;
  }

  protected override options(): unknown[] {
    return super.options().filter((item) => !this.#isChip(item));
  }

  protected remove(item: unknown): void {
    const index = this.chips().indexOf(item);
    if (index < 0 || this.controller().disabled) return;
    this.#presses.swallowRest();
    this.chips().splice(index, 1);
    setByUser(this.controller(), this.#value());
  }

  protected endToken(): void {
    // The box also reports an end when the user only switches to another window.
    if (!document.hasFocus()) return;
    if (!this.box().trigger.panelOpen || !this.options().length) this.typed()?.settle();
  }

  /** Always "": the chosen items are chips beside the box, which contains only the typed text. */
  protected override choice(): string {
    return '';
  }

  override take(item: unknown): void {
    this.typed()?.end();
    if (isEmpty(item)) return;
    this.chips().push(item);
    setByUser(this.controller(), this.#value());
  }

  #isChip(item: unknown): boolean {
    return this.chips().some((chip) => chip === item || this.names.sameCode(chip, item));
  }

  #value(): unknown[] | '' {
    return this.chips().length ? this.chips() : '';
  }
}
