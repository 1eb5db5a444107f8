import { Component, input, signal, viewChild } from '@angular/core';
import { ReactiveFormsModule, type AbstractControl } from '@angular/forms';
import { MatAutocomplete, MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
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

  /** In place of `listOfValues` and `getValues`. Its screen asks the first question. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- a list of whatever items
  readonly source = input<Suggestions<any>>();
  /** A text that leaves one item stands for it, once the user has left the box. */
  readonly takesOnly = input(false, { transform: asSwitch('takesOnly') });

  protected readonly clearable = signal(false);
  protected readonly clearName = ownTexts({ pt: 'Limpar', en: 'Clear' });
  /** The value that the first list has yet to complete. What the user types is none. */
  #given?: { value: unknown };
  #cleared = false;
  private readonly panel = viewChild.required(MatAutocomplete);

  constructor() {
    super();
    whileBound(this.controller, (control) => {
      this.#given = { value: control.value };
      if (!this.source()) void this.list().ask(control.value);
      return control.valueChanges.subscribe(() => this.#followValue(control.value));
    });
  }

  override list(): Suggestions {
    return this.source() ?? super.list();
  }

  #followValue(value: unknown): void {
    // The question that is under way answers for this value too.
    if (this.#given?.value === value) return;
    this.#given = this.list().items() || this.typed()?.text() ? undefined : { value };
    this.follow(this.source() ? value : this.termFor(value));
  }

  protected override askAnew(): void {
    const { value, enabled } = this.controller();
    const isChoice = !isEmpty(value) && !this.typed()?.text();
    if (isChoice && enabled && !this.#given) this.typed()?.doubt();
    this.follow(value);
  }

  protected override hear(): void {
    const items = this.list().items();
    const control = this.controller();
    if (!this.#given) return;
    if (!items || this.failed()) {
      // A value that only has its code shows as an empty box, which would pass for no value.
      const isBlank = !isEmpty(control.value) && !this.display(control.value);
      return isBlank ? this.typed()?.notice.set('unread') : undefined;
    }
    const item = this.#completed(control, this.options());
    this.#given = isEmpty(item) ? undefined : { value: item };
    if (item !== control.value) control.setValue(item);
    this.#given = undefined;
  }

  /** What the first list makes of the value: its item, or "" for one that is no more. */
  #completed(control: AbstractControl, found: readonly unknown[]): unknown {
    const { value } = control;
    const [only, ...others] = found;
    if (isEmpty(value)) {
      const { dependsOn } = this;
      const takesOnly = this.source()
        ? this.takesOnly()
        : this.searches() && (!dependsOn() || !!dependsOn()?.());
      return takesOnly && only && !others.length && mayPropose(control) ? only : value;
    }
    if (!this.searches() && !this.source() && this.isChosen(value)) return value;
    const own = found.filter((item) => this.sameCode(item, value));
    if (own.length === 1) return own[0];
    if (isOfStoredRecord(control)) return this.named(value, found) ?? value;
    // What the screen keeps may be no more than the beginning of a list.
    if (!only) return this.source() ? value : '';
    return others.length || (isRecord(value) && this.codeOf(value)) ? value : only;
  }

  override itemFor(value: unknown): unknown {
    const [only, ...others] = this.takesOnly() ? this.options() : [];
    return super.itemFor(value) ?? (others.length ? undefined : only);
  }

  override takeBack(former: unknown): void {
    this.take(former ?? '');
  }

  override take(item: unknown): void {
    this.clearable.set(!isEmpty(item));
    this.controller().setValue(item);
  }

  protected markChosen(): void {
    this.clearable.set(true);
    if (this.#cleared) this.#unmarkOptions();
  }

  protected dismiss(): void {
    this.typed()?.settle();
    if (!this.acceptInput() && !this.typed()?.text()) {
      this.clearable.set(!isEmpty(this.controller().value));
    }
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
