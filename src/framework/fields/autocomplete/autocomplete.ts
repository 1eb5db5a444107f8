import { afterRenderEffect, Component, input, signal, untracked, viewChild } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { MatAutocomplete, MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatInput, MatInputModule } from '@angular/material/input';
import { AwaitedSuggestions } from '@core/awaited-suggestions';
import { ownTexts } from '@core/config/own-texts';
import { isRecord } from '@core/is-record';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { asText } from '@framework/values/texts';
import { isOfStoredRecord, mayPropose } from '@framework/view-config/proposals';
import { setByUser, whileBound } from '../control-binding';
import { asSwitch, isEmpty, type ItemText } from '../field-values';
import { FieldMarks } from '../marks/field-marks';
import { LookUpInput } from './look-up-input';
import { SuggestionBox } from './suggestion-box';
import type { Suggestions } from './suggestions';

/**
 * A text box with suggestions. The control contains the chosen item, and never a text that is being
 * typed, except with `acceptInput`.
 */
@Component({
  selector: 'kel-ng-ui-autocomplete',
  imports: [
    AwaitedSuggestions,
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
  /** Accepts any text. The control then gets the text itself, unless the user selects an item. */
  readonly acceptInput = input(false, { transform: asSwitch('acceptInput') });
  readonly showClearBtn = input(false, { transform: asSwitch('showClearBtn') });
  readonly useAvatar = input(false, { transform: asSwitch('useAvatar') });
  readonly httpServer = input('', { transform: asText });
  readonly showPictureFunction = input<ItemText>();

  /**
   * Replaces `listOfValues` and `getValues`. At the start, the field sends no request: the screen
   * may call the source's `ask` instead.
   */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- a list of whatever items
  readonly source = input<Suggestions<any>>();
  /**
   * Selects an item automatically if it is the only one left: when the user leaves the box, and,
   * with a `source`, in an empty box as soon as the list has loaded.
   */
  readonly takesOnly = input(false, { transform: asSwitch('takesOnly') });

  protected readonly clearable = signal(false);
  protected readonly clearName = ownTexts({ pt: 'Limpar', en: 'Clear' });
  protected override readonly frame = viewChild(MatInput);
  /** Whether the value is complete. A bare code is replaced by its item from the first list. */
  #stage: 'given' | 'completing' | 'complete' = 'given';
  #cleared = false;
  private readonly panel = viewChild.required(MatAutocomplete);

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      this.#stage = 'given';
      // With a `source`, the screen decides whether to search at the start.
      if (!this.source()) this.ask();
      return control.valueChanges.subscribe(() => {
        if (this.#stage === 'completing' || this.hasText()) return;
        if (!this.list().items()) this.#stage = 'given';
        if (!this.source() || !isEmpty(control.value)) this.ask();
      });
    });
    // Some screens start the first search of `source` only after this field has rendered.
    afterRenderEffect(() => {
      if (this.source()?.searching()) untracked(() => this.#awaitOnly());
    });
  }

  override list(): Suggestions {
    return this.source() ?? super.list();
  }

  override ask(): void {
    super.ask();
    this.#awaitOnly();
  }

  protected override choice(): unknown {
    return this.controller().value;
  }

  protected override searchTerm(value: unknown): unknown {
    const isStored = this.#stage === 'given' && !this.hasText() && !isEmpty(value);
    return this.source() || isStored ? value : super.searchTerm(value);
  }

  protected override type(text: string): void {
    if (this.acceptInput()) {
      setByUser(this.controller(), text);
      // Free text must not be replaced by an item if the first list arrives later.
      this.#stage = 'complete';
      return;
    }
    if (!this.searching() && !this.failed()) this.#stage = 'complete';
    super.type(text);
  }

  protected override askAnew(): void {
    const { value, enabled } = this.controller();
    const isChosen = !isEmpty(value) && this.#stage !== 'given' && !this.hasText();
    // The chosen item is from the previous list. It's removed if the new list doesn't contain it.
    if (isChosen && enabled) this.typed()?.unsettle();
    super.askAnew();
  }

  protected override completeValue(): void {
    const control = this.controller();
    if (this.#stage !== 'given' || this.hasText()) return;
    if (this.failed()) {
      const isIdle = isEmpty(control.value) && this.#mayTakeOnly();
      // Some servers refuse or lack this search: that must not keep the form from being saved.
      if (isIdle) this.typed()?.end();
      // A value that has only its code shows as an empty box: say that the search has failed.
      const isBlank = !isEmpty(control.value) && !this.names.display(control.value);
      return isIdle || isBlank ? this.typed()?.notice.set('readFailed') : undefined;
    }
    this.#stage = 'completing';
    const item = this.#completed(control, this.options());
    if (item !== control.value) control.setValue(item);
    this.#stage = 'complete';
  }

  /**
   * What the value becomes once the first list has loaded: the item that it means, if found. In
   * a new record it may also become the only item found, or "" if none is found.
   */
  #completed(control: AbstractControl, found: readonly unknown[]): unknown {
    const { value } = control;
    const [only, ...others] = found;
    if (isEmpty(value)) return this.#mayTakeOnly() && only && !others.length ? only : value;
    if (!this.searches() && !this.source() && this.names.isComplete(value)) return value;
    const own = found.filter((item) => this.names.sameCode(item, value));
    if (own.length === 1) return own[0];
    if (isOfStoredRecord(control)) return this.names.meantBy(value, found) ?? value;
    // `source` may contain only part of the list, so an unmatched value stays.
    if (!only) return this.source() ? value : '';
    return others.length || (isRecord(value) && this.names.codeOf(value)) ? value : only;
  }

  override itemFor(value: unknown): unknown {
    return super.itemFor(value) ?? (this.takesOnly() ? this.onlyItem() : undefined);
  }

  override take(item: unknown): void {
    this.#stage = 'complete';
    this.typed()?.end();
    this.clearable.set(true);
    if (this.#cleared) this.panel().options.forEach((option) => option.deselect(false));
    setByUser(this.controller(), item);
  }

  /**
   * Selects the text of a chosen item on the first click. Not a text that is being typed, nor free
   * text: there the click only sets the cursor.
   */
  protected markChoice(press: Event): void {
    if (!this.hasText() && isRecord(this.controller().value)) this.box().marking.mark(press);
  }

  protected dismiss(): void {
    const { value } = this.controller();
    if (!this.acceptInput()) {
      this.typed()?.settle();
      this.clearable.set(true);
    } else if (typeof value === 'string' && value !== value.trim()) this.type(value.trim());
  }

  protected clear(): void {
    this.#cleared = true;
    this.take('');
    this.ask();
  }

  /**
   * If the empty box may select a single item automatically, the form can't be saved until the
   * search has ended.
   */
  #awaitOnly(): void {
    const isIdle = this.#stage === 'given' && !this.hasText() && isEmpty(this.controller().value);
    if (isIdle && this.searching() && this.#mayTakeOnly()) this.typed()?.unsettle();
  }

  #mayTakeOnly(): boolean {
    const { dependsOn } = this;
    const isKnown = !dependsOn() || !!dependsOn()?.();
    const takesOnly = this.source() ? this.takesOnly() : this.searches() && isKnown;
    return takesOnly && mayPropose(this.controller());
  }

  protected pictureOf(item: unknown): string | null {
    const path = asText(this.showPictureFunction()?.(item));
    return path ? `url(${JSON.stringify(this.httpServer() + path)})` : null;
  }
}
