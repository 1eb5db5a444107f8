import {
  DestroyRef,
  Directive,
  forwardRef,
  inject,
  Injector,
  input,
  signal,
  type Type,
} from '@angular/core';
import { NG_VALUE_ACCESSOR, NgControl, type AbstractControl } from '@angular/forms';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { SelectBox } from '@framework/fields/choice/select-box';
import { asFlag } from '@framework/fields/field-values';
import { asText } from '@framework/values/texts';
import { drawn } from '@framework/view-config/drawn-controls';
import { propose } from '@framework/view-config/proposals';
import { UnreadList } from '@framework/screens/unread-list';
import { ValidatedControlBase } from './validated-control-base';

/** The imports that `request-select.html` needs. */
export const SELECT_PIECES = [SelectBox, UnreadList] as const;

export const asValueAccessor = (select: () => Type<unknown>) => ({
  provide: NG_VALUE_ACCESSOR,
  useExisting: forwardRef(select),
  multi: true,
});

/** A labelled select over options that show their `descricao`. */
@Directive({ host: { '(focusout)': 'touch()', '[hidden]': 'isHidden()' } })
export abstract class RequestSelect<
  T extends { descricao: string },
> extends ValidatedControlBase<T> {
  readonly label = input('', { transform: asText });
  readonly defaultValue = input('');
  readonly required = input(false, { transform: asFlag });
  /**
   * Whether the organisation hides the field. It is then filled in only if there is a single
   * option, and shows no error if the options can't be loaded.
   */
  readonly isHidden = input(false, { transform: asFlag });
  readonly controller = input(null, {
    transform: (control: AbstractControl | null | undefined) => drawn(control),
  });
  /** Has no effect, but the templates of an organisation's own screens may set it. */
  readonly helpText = input<unknown>();

  abstract readonly identifier: string;
  protected readonly loadedOptions = signal<readonly T[]>([]);
  protected readonly readFailed = signal(false);
  protected readonly textOf = (option: T) => option.descricao;
  protected readonly same = (option: T, value: T) =>
    !value || this.keyOf(option) === this.keyOf(value);

  readonly #reads = new Latest();
  // `NgControl` injects this select, so injecting it here at once would be circular.
  readonly #injector = inject(Injector);

  constructor() {
    super();
    inject(DestroyRef).onDestroy(() => this.#reads.drop());
  }

  protected abstract keyOf(option: T): string;

  protected options(): readonly T[] {
    return this.loadedOptions();
  }

  protected load(): void {}

  protected choose(option: unknown): void {
    this.value = option as T;
  }

  /** Shows the options of the latest `read`, and chooses the one that `first` returns. */
  protected async offer(read: Promise<T[]>, first: (options: T[]) => T | undefined) {
    const isLatest = this.#reads.begin();
    this.loadedOptions.set([]);
    this.readFailed.set(false);
    const options = await read.catch(nothingIfUnread);
    if (!isLatest()) return;
    this.loadedOptions.set(options ?? []);
    this.readFailed.set(!options);
    // The current choice stays if it is among the new options.
    if (this.value && options?.some((option) => this.same(option, this.value as T))) return;
    const mayTake = options && (!this.isHidden() || options.length === 1);
    const chosen = mayTake && first(options);
    const control = this.#injector.get(NgControl, null, { self: true })?.control;
    if (chosen && control) propose(control, chosen);
  }
}
