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
 * Asked with a typed text, or with a stored value. When its request fails it must deliver no list:
 * an empty one says that the stored value is no more.
 */
export type Search<T = unknown> = { search(value: unknown): ItemList<T> }['search'];

/**
 * What the autocomplete and the chips share: a text that is typed, and the items that it may name.
 * - `TypedText` has the text, until that has become an item or has gone.
 * - The control has the choice. `take` puts the user's into it.
 * - `Suggestions` has the list, and `ItemNames` knows what its items are called.
 * - `AwaitedSuggestions` hears Enter and the arrows, `SuggestionBox` that the box was pressed or left.
 *
 * **When is the server asked?** At the start for the value, at each letter for the text, at each new
 * choice, once a text was dropped, and once what the list depends on has changed. `Suggestions` leaves out
 * what it knows already: a list that comes as a whole ("local") is asked for only once, until it is lost or
 * depends on something else. Opening the panel asks nothing. Chips also ask once for each stored code. At
 * the start a `source` is asked by its screen.
 */
@Directive({ host: { '[class.kel-searching]': 'searching()' } })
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
  /** What the items depend on. A new record takes the only item by itself, but not before this. */
  readonly dependsOn = input<() => unknown>();

  protected readonly names = new ItemNames(this);
  readonly #ownList = new Suggestions<unknown>({
    read: (value) => (this.getValues() ? this.getValues()?.(value) : this.listOfValues()),
    scope: () => this.dependsOn()?.(),
    isWhole: () => !this.searches(),
    narrow: (items, value) => (this.searches() ? items : this.names.matching(items, value)),
  });
  /** What a caller has bound later, until the next change. */
  readonly #fed = new Suggestions<unknown>({ read: () => this.listOfValues() });
  protected readonly typed = signal<TypedText | undefined>(undefined);
  protected readonly searching = () => this.list().searching();
  protected readonly failed = () => this.list().failed();
  protected readonly meant = () => this.itemFor(this.#text() ?? this.choice());
  protected readonly lookUpTexts = ownTexts({
    pt: {
      nothing: 'Sem resultados',
      more: MORE_OPTIONS.pt,
      notListed: 'Escolha uma opção da lista',
      kept: 'até lá fica a anterior',
      unread: 'Não foi possível procurar. Escreva de novo para tentar outra vez.',
    },
    en: {
      nothing: 'No results',
      more: MORE_OPTIONS.en,
      notListed: 'Choose an option from the list',
      kept: 'until then the former one stays',
      unread: 'The search failed. Type again to retry.',
    },
  });
  protected readonly notice = computed(() => {
    const notice = this.typed()?.notice() ?? '';
    const { notListed, kept, unread } = this.lookUpTexts();
    if (notice !== 'notListed') return notice && unread;
    const general = KelNgValidatorsService.getValidatorErrorMessage('autocompletNotListed');
    return `${general ?? notListed}${isEmpty(this.choice()) ? '' : ` (${kept})`}`;
  });
  protected readonly errorState: ErrorStateMatcher = {
    // The box is not bound to the control, which keeps its choice while the user types.
    isErrorState: (_, form) => {
      const control = this.controller();
      const isWaiting = Object.keys(control.errors ?? {}).join() === UNSETTLED;
      return !!this.notice() || (!isWaiting && this.#usualErrors.isErrorState(control, form));
    },
  };
  /** Shows the error state. Not bound to the control either, it has to be told of each change. */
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
      if (text && isAnswered) untracked(() => (this.completeValue(), text.hear()));
    });
    afterEveryRender(() => {
      this.#show();
      this.frame()?.updateErrorState();
      if (!this.list().isCurrent()) this.askAnew();
    });
    inject(DestroyRef).onDestroy(() => [this.#ownList, this.#fed].forEach((list) => list.drop()));
  }

  /** The user's choice, or "" from a box that was emptied. */
  abstract take(item: unknown): void;
  /** What the box shows, but for a text that is being typed. */
  protected abstract choice(): unknown;

  list(): Suggestions {
    return this.#ownList;
  }

  /** The offered item that a text names, or that has a value's code. */
  itemFor(value: unknown): unknown {
    return this.names.meantBy(value, this.options());
  }

  /** Where one item alone is offered. After a lost search that one fits an earlier text. */
  onlyItem(): unknown {
    const [only, ...others] = this.failed() ? [] : this.options();
    return others.length ? undefined : only;
  }

  /** For what the box shows. */
  ask(): void {
    this.#fed.drop();
    void this.list().ask(this.question(this.#text() ?? this.choice()));
  }

  ngOnChanges({ listOfValues }: SimpleChanges): void {
    if (!listOfValues || listOfValues.firstChange) return;
    const list = this.getValues() || this.#ownList.items() ? this.#fed : this.#ownList;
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

  /** What the list is asked for a text or a choice. */
  protected question(value: unknown): unknown {
    return this.searches() ? (this.names.descriptionOf(value) ?? value ?? '') : '';
  }

  /** What the list depends on has changed. */
  protected askAnew(): void {
    this.ask();
  }

  /** An answer has come, or is lost. What came with the form may be mere codes. */
  protected abstract completeValue(): void;

  /** What the text may name. The panel shows the first of them. */
  protected options(): readonly unknown[] {
    const items = this.#fed.items() ?? this.list().offered(this.#text() ?? this.choice());
    const named = this.#text() && this.names.meantBy(this.#text(), this.list().known());
    return !named || items.includes(named) ? items : [named, ...items];
  }

  protected drawn() {
    const options = this.options();
    const items = firstOptions(options, this.meant());
    const hasMore = items.length < options.length;
    const foundNothing = !!this.#text() && !this.searching() && !this.failed() && !options.length;
    return { items, note: hasMore ? 'more' : foundNothing ? 'nothing' : undefined } as const;
  }

  /** Blanks around it don't count. */
  #text(): string | undefined {
    return this.typed()?.text()?.trim();
  }

  #show(): void {
    const shown = this.typed()?.text() ?? this.names.display(this.choice());
    if (shown !== this.#shown) this.box().show((this.#shown = shown));
  }
}
