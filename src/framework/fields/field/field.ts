import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { FormControl, type AbstractControl } from '@angular/forms';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { injectDialog } from '@core/inject-dialog';
import { TourStep } from '@core/tour/tour-step';
import type { UploaderDialogData } from '@framework/files/attach/uploader-dialog-data';
import type { Flag } from '@framework/files/file-settings';
import { KelNgUiFileUploader } from '@framework/files/uploader/uploader';
import type { FieldContext } from '@framework/view-config/field-context';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelNgUiAutocomplete } from '../autocomplete/autocomplete';
import { KelNgUiChipsAutocomplete } from '../chips/chips-autocomplete';
import { CheckBox } from '../choice/check-box';
import { matchesItem } from '../choice/choice-input';
import { RadioGroup } from '../choice/radio-group';
import { SelectBox } from '../choice/select-box';
import { ColorBox } from '../color/color-box';
import { redrawWith } from '../control-binding';
import { KelNgUiDatepicker } from '../date/datepicker';
import { KelNgUiDomainsAuto } from '../domains/domains-auto';
import { KelNgUiDomainsChips } from '../domains/domains-chips';
import { KelNgUiDomainsRadio } from '../domains/domains-radio';
import { KelNgUiDomainsSelect } from '../domains/domains-select';
import { itemsOf, itemText, type Label } from '../field-values';
import { injectReadModeText, meaningOf } from '../read-mode-text';
import { KelNgUiSignature } from '../signature/signature';
import { TextBox, type TextBoxType } from '../text/text-box';
import { KelNgUiTimeAutocomplete } from '../time/time-autocomplete';
import { ViewField } from '../view-field/view-field';
import { ActionButton } from './action-button';
import { automaticConfigs } from './automatic-configs';
import type { AddFunction, FieldConfig, FieldSettings, KindRecords } from './field-config';
import { rulesOf, type FieldKind } from './field-kinds';
import { missingInputErrors } from './missing-input-errors';
import { drawn } from '@framework/view-config/drawn-controls';
import { ScreenFields } from '@framework/view-config/screen-fields';
import { FieldRow } from '@framework/view-config/field-row';
import { isDataRecord } from '@framework/values/value-kinds';

/** Keeps the height of a line, but without the grey bar that marks an empty value. */
const BLANK_LINE = '\u00a0';

/**
 * One field of a form, of any kind: its input while it is editable, else its label and value.
 * Screens change the configuration records in place, so don't cache what is read from them, except
 * `name` and `type`.
 */
@Component({
  selector: 'kel-ng-ui-field',
  imports: [
    ActionButton,
    CheckBox,
    ColorBox,
    KelNgUiAutocomplete,
    KelNgUiChipsAutocomplete,
    KelNgUiDatepicker,
    KelNgUiDomainsAuto,
    KelNgUiDomainsChips,
    KelNgUiDomainsRadio,
    KelNgUiDomainsSelect,
    KelNgUiFileUploader,
    KelNgUiSignature,
    KelNgUiTimeAutocomplete,
    MatIcon,
    MatIconButton,
    RadioGroup,
    SelectBox,
    TextBox,
    TourStep,
    ViewField,
  ],
  templateUrl: './field.html',
  styleUrl: './field.scss',
  host: { '[attr.id]': 'null' },
})
export class KelNgUiField implements OnInit {
  /** The element id of the input, or of the value in read mode, and the name of the tour step. */
  readonly id = input<string>();
  /** The screen. It supplies the settings that `field` leaves out. */
  readonly context = input<object>();
  /**
   * The field's control. By default the one named `field.name`, in the surrounding `fieldRow` or
   * else in the screen's form.
   */
  readonly controller = input<AbstractControl | null>();
  readonly type = input<FieldKind>();
  readonly isVisible = input<Flag>();
  readonly isEditable = input<Flag>();
  readonly isRequired = input<Flag>();
  /** The label. */
  readonly placeholder = input<Label>();
  /** The value in read mode. For the two file kinds: the view configuration of their dialogs. */
  readonly viewValue = input<unknown>();
  readonly configInput = input<KindRecords['configInput']>();
  readonly configDate = input<KindRecords['configDate']>();
  readonly configCheck = input<KindRecords['configCheck']>();
  readonly configSelect = input<KindRecords['configSelect']>();
  readonly configDomain = input<KindRecords['configDomain']>();
  readonly configChips = input<KindRecords['configChips']>();
  readonly configAuto = input<KindRecords['configAuto']>();
  readonly configUploader = input<KindRecords['configUploader']>();
  readonly addFunction = input<AddFunction>();
  /** Replaces `type` and the configuration record of the kind. */
  readonly field = input<FieldConfig>();

  protected readonly kind = computed(() => this.field()?.type ?? this.type());
  protected readonly rules = computed(() => rulesOf(this.kind()));
  readonly #row = inject(FieldRow, { optional: true });
  readonly #fields = computed(() => new ScreenFields(this.context() ?? {}, this.#row));
  readonly #givenControl = computed(() => {
    const key = this.field()?.name;
    return drawn(this.controller() ?? (key ? this.#fields().control(key) : undefined));
  });
  protected readonly control = computed(() => this.#givenControl() ?? new FormControl());
  protected readonly itemsOf = itemsOf;
  protected readonly texts = ownTexts({ pt: { files: 'Anexos' }, en: { files: 'Attachments' } });

  readonly #readModeText = injectReadModeText(() => ({
    value: this.control().value,
    type: this.kind(),
    domain: this.settings().isVisible ? this.record('configDomain')?.domainName : '',
  }));
  readonly #config = inject(ConfigService);
  readonly #dialogs = injectDialog();
  readonly #noRecord = {};
  #opening = false;
  #filled: FieldSettings = {};

  constructor() {
    redrawWith(this.control);
  }

  ngOnInit(): void {
    const field = this.field();
    if (field) {
      const context: FieldContext = this.context() ?? {};
      this.#filled = automaticConfigs(
        field,
        this.settings(),
        context,
        this.control().value,
        this.#fields(),
      );
    }
    this.#reportMissingInputs();
  }

  /** Opens the uploader dialog, which changes the field's own control. */
  async fileDialog(): Promise<void> {
    // A second click while the dialog's code is loading would open it twice.
    if (this.#opening) return;
    this.#opening = true;
    const { KelNgUiFileUploaderDialog } =
      await import('@framework/files/uploader/uploader-dialog').finally(
        () => (this.#opening = false),
      );
    const data: UploaderDialogData = {
      id: this.id(),
      viewConfig: this.viewConfig(),
      mode: this.settings().isEditable ? 'add' : 'view',
      controller: this.control(),
    };
    this.#dialogs.open(KelNgUiFileUploaderDialog, { data });
  }

  protected viewConfig(): ViewConfig | undefined {
    return (this.settings().viewValue || undefined) as ViewConfig | undefined;
  }

  protected settings(): FieldSettings {
    return {
      isVisible: this.isVisible() ?? this.#filled.isVisible,
      isEditable: this.isEditable() ?? this.#filled.isEditable,
      isRequired: this.isRequired() ?? this.#filled.isRequired,
      placeholder: this.placeholder() ?? this.#filled.placeholder,
      viewValue: this.viewValue() ?? this.#filled.viewValue,
    };
  }

  protected record<K extends keyof KindRecords>(name: K): KindRecords[K] {
    return (this.field() ?? this[name]() ?? this.#noRecord) as KindRecords[K];
  }

  protected startDate(): unknown {
    return this.#fields().startDate(this.record('configDate')?.notBefore);
  }

  protected hasInput(): boolean {
    const { isVisible, isEditable } = this.settings();
    const { input } = this.rules();
    if (input === 'visible') return !!isVisible;
    return !!(isEditable || (isVisible && input !== 'edit'));
  }

  protected boxType(): TextBoxType {
    const kind = this.kind();
    if (kind === 'number' || kind === 'textarea') return kind;
    return this.record('configInput').inputType ?? 'text';
  }

  protected readValue(): unknown {
    const value: unknown = this.control().value;
    switch (this.rules().read) {
      case 'matches':
        return value ? this.#matchingTexts(value) || BLANK_LINE : '';
      case 'item':
        return itemText(value, this.record('configAuto').showFunction);
      case 'chips': {
        const { selectedList = [], showFunction } = this.record('configChips');
        return selectedList.map((item) => itemText(item, showFunction)).join(', ');
      }
      case 'meanings':
        return itemsOf(value)
          .map((item) => itemText(item, meaningOf))
          .join(', ');
      case 'label':
        return BLANK_LINE;
      default: {
        if (this.viewValue() == null && this.#givenControl()) return this.#readModeText();
        const { viewValue } = this.settings();
        // A choice from a domain is stored as an object: show its meaning.
        return isDataRecord(viewValue) ? meaningOf(value) || meaningOf(viewValue) : viewValue;
      }
    }
  }

  #matchingTexts(value: unknown): string {
    const { listOfValues = [], compareFunction, showFunction } = this.record('configSelect');
    return listOfValues
      .filter((item) => matchesItem(item, value, compareFunction))
      .map((item) => (showFunction ? showFunction(item) : item))
      .join(', ');
  }

  #reportMissingInputs(): void {
    const { record } = this.rules();
    const errors = missingInputErrors({
      ...this.settings(),
      ...(record && record !== 'viewValue' && { [record]: this.field() ?? this[record]() }),
      // With `field`, no `id` is needed: the input component generates its own.
      id: this.id() ?? this.field()?.name,
      context: this.context(),
      controller: this.#givenControl(),
      type: this.kind(),
      addFunction: this.addFunction(),
    });
    for (const line of errors.flat()) console.error(...line);
    if (errors.length && this.#config.isDevelopmentMode()) {
      alert(`Errors found: ${errors.length}\n\nCheck Console`);
    }
  }
}
