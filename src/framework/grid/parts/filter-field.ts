import {
  afterRenderEffect,
  Component,
  computed,
  inject,
  input,
  signal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { MatSelectModule } from '@angular/material/select';
import { MatTooltip } from '@angular/material/tooltip';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { MessageBar } from '@core/message-bar/message-bar';
import { TourStep } from '@core/tour/tour-step';
import { KelNgUiDomainsSelect } from '@framework/fields/domains/domains-select';
import { KelNgUiTimeAutocomplete } from '@framework/fields/time/time-autocomplete';
import { KelNgDateService } from '@framework/dates/date-service';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { decimalSign, numberError, readTyped, shownNumber } from '@framework/values/typed-number';
import { readTypedTime, timeError } from '@framework/values/typed-time';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { DatatableService } from '../datatable-service';
import { filterOps, holdsValue, readTypedDays, rulesOf } from '../rules/column-types';
import type { DatatableFilterColumn } from '../rules/filter-column';
import type { GridColumn } from '../rules/grid-config';
import type { DatatableOperator } from '../rules/operators';
import { GridColumns } from '../state/grid-columns';
import { GridFilters } from '../state/grid-filters';

/** The value and the operator of one filter, in a header or in a chip. */
@Component({
  selector: 'kel-grid-filter-field',
  imports: [KelNgUiDomainsSelect, KelNgUiTimeAutocomplete, MatSelectModule, MatTooltip, TourStep],
  templateUrl: './filter-field.html',
  styleUrl: './filter-field.scss',
  host: {
    '[class]': 'place()',
    '[class.active]': 'isActive()',
    '[class.off]': 'disabled()',
  },
})
export class FilterField {
  readonly #service = inject(DatatableService);
  readonly #columns = inject(GridColumns);
  readonly #config = inject(ConfigService);
  readonly #bar = inject(MessageBar);
  protected readonly filters = inject(GridFilters);

  readonly entry = input.required<DatatableFilterColumn>();
  readonly place = input.required<'header' | 'chip'>();

  private readonly box = viewChild<ElementRef<HTMLInputElement>>('box');
  readonly #value = computed(() => this.entry().value);
  readonly #prop = computed(() => this.entry().prop);
  readonly #inHeader = computed(() => this.place() === 'header');
  readonly #texts = ownTexts({
    pt: { filter: 'Filtrar', operator: 'Condição para' },
    en: { filter: 'Filter', operator: 'Condition for' },
  });

  /** The typed text is not a valid number, date or time. */
  protected readonly isRefused = signal(false);
  protected readonly column = computed(() => this.#columns.find(this.#prop()) as GridColumn);
  protected readonly kind = computed(() => rulesOf(this.column().type).input);
  protected readonly disabled = computed(() => !this.#columns.isShown(this.#prop()));
  protected readonly isActive = computed(() => holdsValue(this.#value()) && !this.disabled());
  protected readonly operators = computed(() =>
    filterOps(this.#service.getOperators(), this.column().type),
  );
  /** The entry's operator, with its text in the current language. */
  protected readonly operator = computed(
    () => this.operators().find(({ old }) => old === this.entry().op.old) ?? this.entry().op,
  );
  protected readonly options = computed(() => {
    const { type, listValues = [], pipe } = this.column();
    const values: unknown[] = type === 'boolean' ? ['', true, false] : listValues;
    return values.map((value) => ({
      value,
      text: String(pipe ? pipe.transform(value) : (fieldOf(value, 'value') ?? value)),
    }));
  });
  protected readonly names = computed(() => {
    const { name, prop } = this.column();
    const { filter, operator } = this.#texts();
    const inHeader = this.#inHeader();
    return {
      field: inHeader ? `${filter} ${name}` : name,
      operator: `${operator} ${name}`,
      fieldStep: inHeader ? `datatable-header-${prop}` : `datatable-filter-${prop}-field`,
      operatorStep: `datatable-${inHeader ? 'header' : 'filter'}-${prop}-op`,
    };
  });

  constructor() {
    // A binding would not clear typed text if the entry's value stays the same.
    afterRenderEffect(() => {
      this.filters.clearings();
      const box = this.box()?.nativeElement;
      if (!box || this.#meaningOf(box.value) === asText(this.#value())) return;
      box.value = this.#shown();
      this.isRefused.set(false);
    });
  }

  protected readonly compareSelectFn = (a: unknown, b: unknown) =>
    (fieldOf(a, 'code') ?? a) === (fieldOf(b, 'code') ?? b);

  protected apply(value: unknown): void {
    if (this.#inHeader()) this.filters.enterColumnFilter(this.#prop(), value);
    else this.filters.enterPersonalFilter(this.entry(), value);
  }

  /** Turns the typed text into the filter's value. For invalid text, returns the current value. */
  protected read(text: string): string {
    const meaning = this.#meaningOf(text);
    if (meaning !== undefined) this.isRefused.set(false);
    return meaning ?? asText(this.#value());
  }

  /** Like `read`, for the end of typing: also shows an error if the text is invalid. */
  protected take(text: string): string {
    this.isRefused.set(this.#meaningOf(text) === undefined);
    if (this.isRefused()) {
      const [error] = Object.entries(this.#refusalOf(text));
      const message = KelNgValidatorsService.getValidatorErrorMessage(...error);
      if (message) this.#bar.showText(message);
    }
    return this.read(text);
  }

  protected leave(text: string): void {
    if (this.#inHeader()) this.filters.blurColumnFilter(this.#prop(), text);
    else this.filters.blurPersonalFilter(this.entry(), text);
  }

  /** A click on a suggestion fires no key event, so `type` is called here too. */
  protected leaveTime(text: string): void {
    const time = this.take(text);
    this.leave(time);
    this.type(time);
  }

  protected type(text: string): void {
    if (this.#inHeader()) this.filters.timeoutColumnFilter(this.#prop(), text);
    else this.filters.timeoutPersonalFilter(this.entry(), text);
  }

  /** Also applies the text in the field, which may still be waiting for a pause in typing. */
  protected chooseOperator(op: DatatableOperator): void {
    const entry = this.entry();
    const box = this.box()?.nativeElement;
    const text = this.kind() === 'time' ? asText(this.filters.controlOf(entry).value) : box?.value;
    const typed = text === undefined ? undefined : this.#meaningOf(text);
    this.filters.updateActiveFilters(entry, typed ?? entry.value, op);
  }

  #shown(): string {
    const text = asText(this.#value());
    return this.kind() === 'number' ? shownNumber(text, decimalSign(this.#config)) : text;
  }

  #meaningOf(text: string): string | undefined {
    // Unchanged text keeps the stored filter, which may be a list of numbers.
    if (text === this.#shown()) return asText(this.#value());
    const typed = text.trim();
    if (!typed) return '';
    if (this.kind() === 'number') return readTyped(typed);
    // An unfinished time isn't applied: that would overwrite the field while the user types.
    if (this.kind() === 'time') return readTypedTime(text) === text ? text : undefined;
    if (this.column().type !== 'date') return typed;
    // Operators such as "contains" also take a part of a date.
    return readTypedDays(typed) ?? (this.operator().case ? typed : undefined);
  }

  /** Why the text is invalid, in the form of a control's errors. */
  #refusalOf(text: string): Record<string, unknown> {
    if (this.kind() === 'time') return timeError(text);
    if (this.kind() === 'number') return numberError(text, decimalSign(this.#config));
    return { matDatepickerParse: { mask: KelNgDateService.getDateStr(new Date()) } };
  }
}
