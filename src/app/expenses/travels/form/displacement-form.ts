import { Component, inject, input, output } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { ConfigService } from '@core/config/config-service';
import { KelNgUiField } from '@framework/fields/field/field';
import { autoField } from '@framework/fields/field/field-records';
import { followStart } from '@framework/records/follow-answer';
import { RecordField } from '@framework/records/record-field';
import { RecordScreen } from '@framework/records/record-screen';
import { operationOf } from '@framework/screens/bases/call-service';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import type { ViewHolder } from '@framework/screens/bases/view-holder';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { NamedRow } from '../../expense-rows';
import type { TravelDisplacement } from '../travel-displacement';
import { TravelService } from '../travel-service';

/**
 * Adds or changes one leg of a travel. The form only returns the leg: it's saved with the whole
 * travel.
 */
@Component({
  selector: 'displacement-form',
  imports: [KelNgUiField, RecordField, RecordScreen],
  templateUrl: './displacement-form.html',
})
export class DisplacementForm extends EditFormBase<TravelDisplacement> {
  /**
   * The parent form. If it also passes `controller`, this form uses the parent's view and that
   * group.
   */
  readonly context = input<ViewHolder>();
  readonly controller = input<FormGroup>();
  readonly mode = input<string>();
  /** The suffix of the fields' ids. */
  readonly idx = input(0);
  readonly isStepperViagen = input(false);
  readonly formChange = output<this>();

  override service = inject(TravelService);
  override updateFunc = operationOf(this.service, 'setDisplacement');
  override card = true;

  readonly #onPhone = inject(ConfigService).isAppMobile();

  protected readonly configDeparture = this.#zoneField('departure');
  protected readonly configDestination = this.#zoneField('destination');
  protected readonly configType = {
    name: 'type',
    type: 'domainSelect',
    domainName: 'PAY_EXP_TRAVEL_DISPLACEMENTS_TYPE',
    forceFirst: false,
  } as const;

  constructor() {
    super();
    this.viewName.set('FenwaExpenses_Set_TravelDisplacement');
  }

  override async start(): Promise<void> {
    const [context, controller] = [this.context(), this.controller()];
    if (!context || !controller) return super.start();
    this.viewConfig.update((own) => own ?? context.viewConfig());
    this.form.set(controller);
    this.loaded.set(true);
  }

  override childInit(): void {
    this.formChange.emit(this);
  }

  override setInitialValueCheck(): void {
    if (this.isStepperViagen() && this.#onPhone && this.mode() === 'edit') {
      for (const key of ['departure', 'destination', 'type']) this.form().get(key)?.enable();
    }
    const { dataBegin, dataEnd } = this.form().controls;
    followStart(dataBegin, dataEnd);
    super.setInitialValueCheck();
  }

  // No floating button: the parent form or dialog has the buttons.
  override configFab(): void {}

  isFormValid(): boolean {
    return !this.heldBack();
  }

  override needsChange(): boolean {
    return false;
  }

  /**
   * The user can't complete a field that isn't rendered as an input, so it doesn't prevent saving.
   */
  override unchecked(): readonly string[] {
    return Object.keys(this.form().controls).filter((key) => !this.isEditable(key));
  }

  submit(): void {
    // Not valid yet if a field that the user has just left is still looking up its text.
    if (!this.isFormValid()) return;
    this.getFormValues();
    const dialogRef = this.dialogRef();
    if (dialogRef) dialogRef.close(this.content());
    else this.onSubmit.emit(this.content());
  }

  showZone(value: unknown): string {
    return asText(fieldOf(value, 'description') ?? value);
  }

  #zoneField(name: string) {
    const zones = autoField<NamedRow>(name, {
      code: 'id',
      text: 'description',
      show: (zone) => this.showZone(zone),
      search: (text) => this.service.getZones(text),
    });
    return { ...zones, showClearBtn: false };
  }
}
