import { Component, computed, input } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { MatExpansionModule } from '@angular/material/expansion';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { redrawWith } from '@framework/fields/control-binding';
import { KelNgUiDatepicker } from '@framework/fields/date/datepicker';
import { KelNgUiDomainsSelect } from '@framework/fields/domains/domains-select';
import { TextBox } from '@framework/fields/text/text-box';
import type { DeclarationParameter } from './declaration';

const BOX_TYPES = [
  'number',
  'email',
  'tel',
  'password',
  'url',
  'date',
  'time',
  'month',
  'datetime-local',
] as const;

/** One parameter of a declaration, in an open panel that warns while its input is invalid. */
@Component({
  selector: 'parameter-panel',
  imports: [KelNgUiDatepicker, KelNgUiDomainsSelect, MatExpansionModule, MatIcon, TextBox],
  templateUrl: './parameter-panel.html',
  styleUrl: './parameter-panel.scss',
})
export class ParameterPanel {
  readonly parameter = input.required<DeclarationParameter>();
  readonly controller = input.required<AbstractControl>();

  protected readonly warning = ownTexts({ pt: 'Por completar', en: 'Incomplete' });
  protected readonly boxType = computed(() => {
    const { componentType, dataType } = this.parameter();
    if (componentType === 'TEXTAREA') return 'textarea';
    return BOX_TYPES.find((type) => type === dataType.toLowerCase()) ?? 'text';
  });

  constructor() {
    redrawWith(this.controller);
  }
}
