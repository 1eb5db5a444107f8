import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { Validators } from '@angular/forms';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import type { DomainValue } from '@framework/lookups/domains/domain-value';
import { KelNgUiAutocomplete } from '@framework/fields/autocomplete/autocomplete';
import { SelectBox } from '@framework/fields/choice/select-box';
import { KelNgUiDatepicker } from '@framework/fields/date/datepicker';
import { KelNgUiDomainsRadio } from '@framework/fields/domains/domains-radio';
import { KelNgUiDomainsSelect } from '@framework/fields/domains/domains-select';
import { injectReadModeText } from '@framework/fields/read-mode-text';
import type { Marks } from '@framework/fields/marks/field-marks';
import { TextBox, type TextBoxType } from '@framework/fields/text/text-box';
import { ViewField } from '@framework/fields/view-field/view-field';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { UnreadList } from '@framework/screens/unread-list';
import { sameEmployee } from '@framework/values/employee-number';
import { readDate } from '@framework/values/read-date';
import { decimalSign, shownNumber } from '@framework/values/typed-number';
import { drawn } from '@framework/view-config/drawn-controls';
import type { LookUp } from './look-up';
import { injectScreenFields, RecordScreen, type EditScreen } from './record-screen';

/**
 * "select" and "radio" offer the values of `domain`. With a `lookUp`, "select" is a drop-down list,
 * and any other type an autocomplete.
 */
export type RecordFieldType = TextBoxType | 'date' | 'select' | 'radio';

/**
 * One field of a form. While the key is editable: its input, with counter, message, old value and
 * help. Otherwise, while it's visible: its label and value, but never a password.
 */
@Component({
  selector: 'record-field',
  imports: [
    KelNgUiAutocomplete,
    KelNgUiDatepicker,
    KelNgUiDomainsRadio,
    KelNgUiDomainsSelect,
    KelNgUiPreloader,
    SelectBox,
    TextBox,
    UnreadList,
    ViewField,
  ],
  templateUrl: './record-field.html',
  styleUrl: './record-field.scss',
  host: { '[attr.id]': 'null' },
})
export class RecordField {
  readonly key = input.required<string>();
  readonly type = input<RecordFieldType>('text');
  /** The element id of the input. */
  readonly id = input<string>();
  /**
   * The path of this field's text in the old record. By default `key`, or the path of the chosen
   * item's meaning or description.
   */
  readonly path = input<string>();
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- a list of whatever items
  readonly lookUp = input<LookUp<any>>();
  readonly domain = input('');
  readonly fallbackDomain = input('');
  /** Selects the domain's first value if the field is empty, but not in a stored record. */
  readonly forceFirst = input(true);
  readonly maxDate = input<unknown>();
  /** For a period's end date: the key of its start date, which is the earliest day. */
  readonly notBefore = input('');
  /** The earliest day, if it isn't the one in `notBefore`. */
  readonly minDate = input<unknown>();
  /** The day at which the calendar opens if the field is empty. */
  readonly startAt = input<unknown>();
  /** Whether a click into the date field opens its calendar. */
  readonly openOnPress = input(false, { transform: booleanAttribute });
  readonly showAge = input(false);
  /** For an IBAN, a tax number or the like, in which spaces don't count. */
  readonly isCode = input(false, { transform: booleanAttribute });
  /** The input's `autocomplete` attribute, for data that the browser knows of the user. */
  readonly autofill = input('off');
  /** Emits the user's choice from the domain, but never a value set by code. */
  readonly selectChange = output<DomainValue>();

  readonly #auth = inject(AuthService);
  readonly #colab = inject(KelColaboradorService);
  readonly #config = inject(ConfigService);
  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  protected readonly fields = injectScreenFields();
  protected readonly control = computed(() => drawn(this.fields().control(this.key())));
  protected readonly ofDomain = computed(
    () => !this.lookUp() && ['select', 'radio'].includes(this.type()),
  );
  /** Off in a colleague's record, where the browser would offer the user's own data. */
  protected readonly ownAutofill = computed(() => {
    const isOwn = sameEmployee(this.#colab.getSelectedOrOwn(), this.#auth.getAuthUser().userCode);
    return isOwn ? this.autofill() : 'off';
  });
  protected readonly boxType = computed(() => this.type() as TextBoxType);

  protected readonly value = computed<unknown>(() => this.fields().control(this.key())?.value);
  readonly #readModeText = injectReadModeText(() => ({
    value: this.fields().held(this.key()),
    type: this.type(),
    domain: this.ofDomain() && this.screen().isVisible(this.key()) ? this.domain() : '',
    fallbackDomain: this.fallbackDomain(),
  }));

  /** A stored date may be later than `maxDate`, and must stay valid. */
  protected latestDate(): unknown {
    const [latest, stored] = [this.maxDate(), this.fields().stored(this.key())];
    return latest && readDate(stored).isAfter(readDate(latest)) ? stored : latest;
  }

  protected earliestDay(): unknown {
    return this.minDate() ?? this.fields().startDate(this.notBefore());
  }

  protected isRequired(): boolean {
    const control = this.control();
    const byRule = control?.enabled && control.hasValidator(Validators.required);
    return byRule || !!this.fields().isRequired(this.key());
  }

  protected marks(): Marks {
    const screen = this.screen();
    const part = this.ofDomain() ? 'meaning' : this.lookUp()?.source.text;
    const path = this.path() ?? (part ? `${this.key()}.${part}` : this.key());
    const helpText = screen.getHelpText(this.key());
    const showOld =
      this.type() !== 'password' &&
      !!this.fields().showOld(this.ofDomain() ? this.codePath() : path);
    const oldText = showOld && this.#written(screen.getOld(path));
    return { showOld, oldText, showHelpText: helpText, helpText };
  }

  protected codePath(): string {
    return `${this.key()}.value`;
  }

  protected readValue(): unknown {
    return this.lookUp()?.display(this.fields().held(this.key())) ?? this.#readModeText();
  }

  /**
   * If the user goes back to the stored choice, uses the record's own object. The object from the
   * list has another shape, and would count as a change.
   */
  protected choose(choice: DomainValue): void {
    if (choice && String(choice.value) === this.fields().value(this.codePath())) {
      this.control()?.setValue(this.fields().stored(this.key()));
    }
    this.selectChange.emit(choice);
  }

  #written(value: unknown): unknown {
    return this.type() === 'number' ? shownNumber(value, decimalSign(this.#config)) : value;
  }
}
