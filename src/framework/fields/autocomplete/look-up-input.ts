import { Directive, input, signal, type OnChanges, type SimpleChanges } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, defer, EMPTY, of, Subject, switchAll, tap, type Observable } from 'rxjs';
import { isRecord } from '@core/is-record';
import { FieldInput } from '../field-input';
import { fieldOf } from '@framework/values/field-of';
import { filterByText, asText } from '@framework/values/texts';
import { isEmpty, itemText, type ItemText } from '../field-values';

export type ItemList<T = unknown> = Observable<readonly T[]>;

/**
 * Asked with a typed text, or with a stored value. When its request fails it must deliver no list:
 * an empty one says that the stored value is no more.
 */
export type Search<T = unknown> = { search(value: unknown): ItemList<T> }['search'];

/** What the autocomplete and the chips share: items from a list or a search, and how they match. */
@Directive({ host: { '[class.kel-searching]': 'requests() > 0' } })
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
  protected readonly display = (value: unknown) => itemText(value, this.displayFn());

  readonly #fed = new Subject<ItemList>();

  constructor() {
    super();
    this.#fed.pipe(switchAll(), takeUntilDestroyed()).subscribe((items) => {
      this.fullList ??= items;
      this.offered.set(items);
    });
  }

  ngOnChanges({ listOfValues }: SimpleChanges): void {
    if (listOfValues && !listOfValues.firstChange) this.#fed.next(this.ownLists());
  }

  protected searches(): boolean {
    return this.filterMode() !== 'local' && !!this.getValues();
  }

  protected ownLists(): ItemList {
    return (this.listOfValues() ?? EMPTY).pipe(catchError(() => EMPTY));
  }

  protected ask(value: unknown): ItemList {
    let waiting = true;
    const answered = () => {
      if (waiting) this.requests.update((count) => count - 1);
      waiting = false;
    };
    return defer(() => {
      this.requests.update((count) => count + 1);
      return this.getValues()?.(value) ?? EMPTY;
    }).pipe(
      tap({ next: answered, finalize: answered }),
      catchError(() => EMPTY),
    );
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

  #descriptionOf(item: unknown): unknown {
    return fieldOf(item, this.descValidator());
  }
}
