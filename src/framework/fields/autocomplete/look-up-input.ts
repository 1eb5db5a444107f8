import {
  afterRenderEffect,
  computed,
  DestroyRef,
  Directive,
  inject,
  input,
  signal,
  untracked,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ErrorStateMatcher } from '@angular/material/core';
import {
  catchError,
  defer,
  EMPTY,
  fromEvent,
  merge,
  of,
  Subject,
  switchAll,
  take,
  tap,
  type Observable,
} from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { isRecord } from '@core/is-record';
import { fieldOf } from '@framework/values/field-of';
import { asText, filterByText, folded } from '@framework/values/texts';
import { UNSETTLED } from '@framework/view-config/validation/unsettled';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { whileBound } from '../control-binding';
import { FieldInput } from '../field-input';
import { isEmpty, itemText, type ItemText } from '../field-values';

export type ItemList<T = unknown> = Observable<readonly T[]>;

/**
 * Asked with a typed text, or with a stored value. When its request fails it must deliver no list:
 * an empty one says that the stored value is no more.
 */
export type Search<T = unknown> = { search(value: unknown): ItemList<T> }['search'];

/**
 * What the autocomplete and the chips share: items from a list or a search, how they match, and what
 * becomes of a text that the user leaves in the box.
 */
@Directive({ host: { '[class.kel-searching]': 'awaiting()' } })
export abstract class LookUpInput extends FieldInput implements OnChanges {
  /** Anything but "local", an absent value too, asks `getValues` for each text. */
  readonly filterMode = input<string | undefined>('local');
  /** The stream at the start gives the full list. One that is bound later only feeds the panel. */
  readonly listOfValues = input<ItemList | null | undefined>(of([]));
  readonly getValues = input<Search>();
  /** The name of the property that identifies an item. */
  readonly valueValidator = input<string>();
  /** The name of the property that typed text is searched in. */
  readonly descValidator = input<string>();
  readonly showFunction = input<ItemText>();
  readonly displayFn = input<ItemText>();

  /** Absent until a first list has come. */
  protected fullList?: readonly unknown[];
  protected readonly offered = signal<readonly unknown[]>([]);
  /** How many searches wait for their answer. */
  protected readonly requests = signal(0);
  protected readonly awaiting = computed(() => this.requests() > 0);
  /** What became of the user's text. It stands under the box until the next change. */
  protected readonly notice = signal('');
  protected readonly display = (value: unknown) => itemText(value, this.displayFn());
  protected readonly lookUpTexts = ownTexts({
    pt: {
      nothing: 'Sem resultados',
      notListed: 'Escolha uma opção da lista',
      unread: 'Não foi possível procurar. Escreva de novo para tentar outra vez.',
    },
    en: {
      nothing: 'No results',
      notListed: 'Choose an option from the list',
      unread: 'The search failed. Type again to retry.',
    },
  });
  protected readonly errorState: ErrorStateMatcher = {
    // The chips' grid knows no control.
    isErrorState: (_, form) => {
      const control = this.controller();
      const isWaiting = Object.keys(control.errors ?? {}).join() === UNSETTLED;
      return !!this.notice() || (!isWaiting && this.#usualErrors.isErrorState(control, form));
    },
  };

  readonly #fed = new Subject<ItemList>();
  readonly #unanswered = signal(false);
  /** The box was left before the answer to its text, which therefore has yet to be settled. */
  readonly #left = signal(false);
  /** Keeps the form from being saved. */
  readonly #holds = signal(false);
  readonly #lifetime = inject(DestroyRef);
  readonly #usualErrors = inject(ErrorStateMatcher);

  constructor() {
    super();
    this.#fed.pipe(switchAll(), takeUntilDestroyed()).subscribe((items) => {
      this.fullList ??= items;
      this.offered.set(items);
    });
    whileBound(this.controller, (control) => {
      const settled = () => (this.#holds() ? { [UNSETTLED]: true } : null);
      control.addValidators(settled);
      const changes = control.valueChanges.subscribe(() => this.startOver());
      changes.add(() => control.removeValidators(settled));
      return changes;
    });
    afterRenderEffect(() => {
      if (this.#left() && !this.awaiting()) untracked(() => this.leave());
    });
  }

  /** The user's text in the box, as long as it stands for no item. */
  protected abstract typedText(): string;
  protected abstract take(item: unknown): void;
  /** What the text replaced, if that was a choice. */
  protected abstract formerChoice(): unknown;
  /** Puts the former choice, or none, in the place of the text. */
  protected abstract takeBack(): void;

  ngOnChanges({ listOfValues }: SimpleChanges): void {
    if (listOfValues && !listOfValues.firstChange) this.#fed.next(this.ownLists());
  }

  protected searches(): boolean {
    return this.filterMode() !== 'local' && !!this.getValues();
  }

  protected ownLists(): ItemList {
    return this.#counted(() => this.listOfValues() ?? EMPTY);
  }

  protected ask(value: unknown): ItemList {
    return this.#counted(() => this.getValues()?.(value) ?? EMPTY);
  }

  /** The text becomes the item that it names, or goes. While its answer is awaited, it stays. */
  protected leave(): void {
    const text = this.typedText();
    if (!text) return;
    this.#left.set(this.awaiting());
    if (this.awaiting()) return this.#hold(true);
    const item = this.named(text, this.options());
    if (item !== undefined) return this.take(item);
    const failed = this.failed();
    const hasFormer = !isEmpty(this.formerChoice());
    // Without an answer there is nothing that the text could be wrong by.
    if (!failed || hasFormer) this.takeBack();
    if (hasFormer && !failed) return;
    this.notice.set(failed ? this.lookUpTexts().unread : this.#notListed());
    this.#hold(true);
    if (!this.typedText()) this.#releaseWithNextAct();
  }

  /** For an Enter that was pressed before the answer: the user has seen none of several items. */
  protected enter(): boolean {
    const text = this.typedText();
    const options = this.options();
    const only = options.length === 1 ? options[0] : undefined;
    const item = text && (this.named(text, options) ?? only);
    if (item) this.take(item);
    return !!item;
  }

  /** A value that only has its code shows as an empty box, which would pass for no value. */
  protected tellUnnamed(value: unknown): void {
    const isBlank = !isEmpty(value) && !this.display(value);
    if (isBlank && this.failed()) this.notice.set(this.lookUpTexts().unread);
  }

  /** With each change of the text or the value. */
  protected startOver(): void {
    this.#left.set(false);
    this.notice.set('');
    this.#hold(false);
  }

  protected failed(): boolean {
    return !this.fullList || (this.searches() && this.#unanswered());
  }

  /** What the panel offers. */
  protected options(): readonly unknown[] {
    return this.offered();
  }

  protected foundNothing(): boolean {
    return !!this.typedText() && !this.awaiting() && !this.failed() && !this.options().length;
  }

  protected textOf(item: unknown): string {
    return itemText(item, this.showFunction());
  }

  /** A whole item, as opposed to a typed text or a record that only has its code. */
  protected isChosen(value: unknown): boolean {
    return this.#descriptionOf(value) != null;
  }

  /** Codes are compared as texts, since servers send one code now as a number, now as a text. */
  protected codeOf(value: unknown): string {
    return asText(isRecord(value) ? fieldOf(value, this.valueValidator()) : value);
  }

  /** Each search brings new objects. An option that stays in the list keeps its element by this. */
  protected keyOf(item: unknown): string {
    return `${this.codeOf(item)} ${this.textOf(item)}`;
  }

  protected sameCode(item: unknown, value: unknown): boolean {
    return this.codeOf(value) !== '' && this.codeOf(item) === this.codeOf(value);
  }

  /** What a search is asked for the value. */
  protected termFor(value: unknown): unknown {
    return this.#descriptionOf(value) ?? value ?? '';
  }

  /** The items of the full list that the value leaves: all, unless it is a text or a bare record. */
  protected matching(value: unknown): readonly unknown[] {
    const items = this.fullList ?? [];
    if (isEmpty(value) || this.isChosen(value)) return items;
    if (isRecord(value)) return items.filter((item) => this.sameCode(item, value));
    return filterByText(items, value, (item) => this.#descriptionOf(item));
  }

  /** By its code or a text that it shows, whatever case and accents. It must be the only one. */
  protected named(text: unknown, items: readonly unknown[]): unknown {
    const wanted = folded(text).trim();
    const isMeant = (name: unknown) => folded(name).trim() === wanted;
    const byCode = items.filter((item) => isMeant(this.codeOf(item)));
    const namesOf = (item: unknown) => [
      this.#descriptionOf(item),
      this.textOf(item),
      this.display(item),
    ];
    const named = byCode.length ? byCode : items.filter((item) => namesOf(item).some(isMeant));
    return new Set(named.map((item) => this.keyOf(item))).size === 1 ? named[0] : undefined;
  }

  #notListed(): string {
    const message = KelNgValidatorsService.getValidatorErrorMessage('autocompletNotListed');
    return message ?? this.lookUpTexts().notListed;
  }

  #hold(on: boolean): void {
    if (untracked(this.#holds) === on) return;
    this.#holds.set(on);
    this.controller().updateValueAndValidity({ emitEvent: false });
  }

  /** The press that left the box may have been meant for the save button: the user has to see the notice first. */
  #releaseWithNextAct(): void {
    const acts = ['pointerdown', 'keydown'].map((name) =>
      fromEvent(document, name, { capture: true }),
    );
    merge(...acts)
      .pipe(take(1), takeUntilDestroyed(this.#lifetime))
      .subscribe(() => this.#hold(false));
  }

  #counted(lists: () => ItemList): ItemList {
    let waiting = true;
    const stopWaiting = () => {
      if (waiting) this.requests.update((count) => count - 1);
      waiting = false;
    };
    const end = () => waiting && this.#unanswered.set(true);
    return defer(() => {
      this.requests.update((count) => count + 1);
      this.#unanswered.set(false);
      return lists();
    }).pipe(
      tap({ next: stopWaiting, complete: end, error: end, finalize: stopWaiting }),
      catchError(() => EMPTY),
    );
  }

  #descriptionOf(item: unknown): unknown {
    return fieldOf(item, this.descValidator());
  }
}
