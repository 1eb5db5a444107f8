import {
  afterEveryRender,
  afterRenderEffect,
  computed,
  DestroyRef,
  Directive,
  inject,
  input,
  signal,
  untracked,
  viewChild,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { ErrorStateMatcher } from '@angular/material/core';
import { of, type Observable } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { firstOptions, MORE_OPTIONS } from '@core/first-options';
import { UNSETTLED } from '@framework/view-config/validation/unsettled';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { requireValue, whileBound } from '../control-binding';
import { FieldInput } from '../field-input';
import { isEmpty, type ItemText } from '../field-values';
import { ItemNames } from './item-names';
import { SuggestionBox } from './suggestion-box';
import { Suggestions } from './suggestions';
import { TypedText } from './typed-text';

export type ItemList<T = unknown> = Observable<readonly T[]>;

/**
 * Finds the items for a typed text or a stored value. If the request fails, it must not emit a
 * list: an empty list means that the stored value no longer exists.
 */
export type Search<T = unknown> = { search(value: unknown): ItemList<T> }['search'];

/**
 * The base of the autocomplete and the chips: a box to type in, and a list of items to choose from.
 * - `TypedText` keeps the typed text until it becomes an item or is removed.
 * - The control contains the choice. `take` writes the user's choice into it.
 * - `Suggestions` loads the list, and `ItemNames` knows the names and codes of its items.
 * - `AwaitedSuggestions` handles Enter and the arrow keys.
 * - `SuggestionBox` handles clicks into the box, and reports when the user leaves it.
 *
 * **When does the field send a request?** At the start, for its value; at each typed letter; after
 * each new choice; after a typed text was removed; and when something that the list depends on has
 * changed. `Suggestions` skips requests whose result it already has: a list that is read as a whole
 * ("local") is requested only once, unless the request fails or what the list depends on changes.
 * Opening the panel sends no request. Chips also look up each stored code once. With a `source`,
 * the field sends none at the start, but the screen may.
 */
@Directive({ host: { '[class.kel-searching]': 'searching()' } })
export abstract class LookUpInput extends FieldInput implements OnChanges {
  /** Unless this is "local", `getValues` is called for each typed text. */
  readonly filterMode = input<string | undefined>('local');
  /**
   * Bind the whole list at the start. One that is bound after a list has loaded shows only until
   * the next search.
   */
  readonly listOfValues = input<ItemList | null | undefined>(of([]));
  readonly getValues = input<Search>();
  /** The name of the property that identifies an item. */
  readonly valueValidator = input<string>();
  /** The name of the property that typed text is searched in. */
  readonly descValidator = input<string>();
  readonly showFunction = input<ItemText>();
  readonly displayFn = input<ItemText>();
  /**
   * Returns the value that the items depend on, such as another field's. When it changes, the field
   * loads the new items. While it's empty, the only item of a list isn't selected automatically.
   */
  readonly dependsOn = input<() => unknown>();

  protected readonly names = new ItemNames(this);
  readonly #ownList = new Suggestions<unknown>({
    read: (value) => (this.getValues() ? this.getValues()?.(value) : this.listOfValues()),
    scope: () => this.dependsOn()?.(),
    isWhole: () => !this.searches(),
    narrow: (items, value) => (this.searches() ? items : this.names.matching(items, value)),
  });
  /** A `listOfValues` that was bound too late for `#ownList`. The next search drops it. */
  readonly #laterList = new Suggestions<unknown>({ read: () => this.listOfValues() });
  protected readonly typed = signal<TypedText | undefined>(undefined);
  protected readonly searching = () => this.list().searching();
  protected readonly failed = () => this.list().failed();
  protected readonly meant = () => this.itemFor(this.#text() ?? this.choice());
  protected readonly lookUpTexts = ownTexts({
    pt: {
      nothing: 'Sem resultados',
      more: MORE_OPTIONS.pt,
      notListed: 'Escolha uma opção da lista',
      kept: 'até lá, mantém-se a anterior',
      readFailed: 'Não foi possível procurar. Escreva de novo para tentar outra vez.',
    },
    en: {
      nothing: 'No results',
      more: MORE_OPTIONS.en,
      notListed: 'Choose an option from the list',
      kept: 'until then, the previous one is kept',
      readFailed: 'The search failed. Type again to retry.',
    },
  });
  protected readonly notice = computed(() => {
    const notice = this.typed()?.notice() ?? '';
    const { notListed, kept, readFailed } = this.lookUpTexts();
    if (notice !== 'notListed') return notice && readFailed;
    const general = KelNgValidatorsService.getValidatorErrorMessage('autocompletNotListed');
    return `${general ?? notListed}${isEmpty(this.choice()) ? '' : ` (${kept})`}`;
  });
  protected readonly errorState: ErrorStateMatcher = {
    // Material can't find the control's errors itself: the box isn't bound to the control, which
    // keeps its choice while the user types.
    isErrorState: (_, form) => {
      const control = this.controller();
      const isWaiting = Object.keys(control.errors ?? {}).join() === UNSETTLED;
      return !!this.notice() || (!isWaiting && this.#usualErrors.isErrorState(control, form));
    },
  };
  /**
   * The Material component that shows the errors. It isn't bound to the control either, so its
   * error state is updated after every rendering.
   */
  protected abstract readonly frame: () => { updateErrorState(): void } | undefined;
  protected readonly box = viewChild.required(SuggestionBox);
  readonly #usualErrors = inject(ErrorStateMatcher);
  #shown = '';

  constructor() {
    super();
    requireValue(this.controller, this.required);
    whileBound(this.controller, (control) => {
      const text = new TypedText(control, this);
      this.typed.set(text);
      return text;
    });
    afterRenderEffect(() => {
      const text = this.typed();
      const isAnswered = !this.searching() && (this.failed() || this.list().items());
      if (text && isAnswered) untracked(() => (this.completeValue(), text.onListSettled()));
    });
    afterEveryRender(() => {
      this.#show();
      this.frame()?.updateErrorState();
      if (!this.list().isCurrent()) this.askAnew();
    });
    inject(DestroyRef).onDestroy(() =>
      [this.#ownList, this.#laterList].forEach((list) => list.drop()),
    );
  }

  /** Accepts the user's choice: an item, or "" if they have emptied the box. */
  abstract take(item: unknown): void;
  /** The value that the box shows while the user isn't typing. */
  protected abstract choice(): unknown;

  list(): Suggestions {
    return this.#ownList;
  }

  /** The offered item whose code or text matches `value`. */
  itemFor(value: unknown): unknown {
    return this.names.meantBy(value, this.options());
  }

  /**
   * The item, if only one is offered. `undefined` after a failed search, because the list still
   * belongs to an earlier text.
   */
  onlyItem(): unknown {
    const [only, ...others] = this.failed() ? [] : this.options();
    return others.length ? undefined : only;
  }

  /** Requests the list for the text or the choice that the box shows. */
  ask(): void {
    this.#laterList.drop();
    void this.list().ask(this.searchTerm(this.#text() ?? this.choice()));
  }

  ngOnChanges({ listOfValues }: SimpleChanges): void {
    if (!listOfValues || listOfValues.firstChange) return;
    const list = this.getValues() || this.#ownList.items() ? this.#laterList : this.#ownList;
    list.drop();
    void list.ask('');
  }

  protected hasText(): boolean {
    return this.typed()?.text() !== undefined;
  }

  protected type(text: string): void {
    this.#shown = text;
    this.typed()?.type(text);
    this.ask();
  }

  protected searches(): boolean {
    return this.filterMode() !== 'local' && !!this.getValues();
  }

  /** The search term for a text or a choice: "" for a list that is read as a whole. */
  protected searchTerm(value: unknown): unknown {
    return this.searches() ? (this.names.descriptionOf(value) ?? value ?? '') : '';
  }

  /** Called when something that the list depends on has changed. */
  protected askAnew(): void {
    this.ask();
  }

  /**
   * Called when a list has loaded or its request has failed. Replaces bare codes, which a form may
   * start with, by their items.
   */
  protected abstract completeValue(): void;

  /** The items that match the text. Of a long list, the panel shows only the first ones. */
  protected options(): readonly unknown[] {
    const items = this.#laterList.items() ?? this.list().offered(this.#text() ?? this.choice());
    const named = this.#text() && this.names.meantBy(this.#text(), this.list().known());
    return !named || items.includes(named) ? items : [named, ...items];
  }

  protected shownOptions() {
    const options = this.options();
    const items = firstOptions(options, this.meant());
    const hasMore = items.length < options.length;
    const foundNothing = !!this.#text() && !this.searching() && !this.failed() && !options.length;
    return { items, note: hasMore ? 'more' : foundNothing ? 'nothing' : undefined } as const;
  }

  /** The typed text, without spaces around it. */
  #text(): string | undefined {
    return this.typed()?.text()?.trim();
  }

  #show(): void {
    const shown = this.typed()?.text() ?? this.names.display(this.choice());
    if (shown !== this.#shown) this.box().show((this.#shown = shown));
  }
}
