import { Component, computed, inject } from '@angular/core';
import { FormArray, type FormGroup } from '@angular/forms';
import { TourStep } from '@core/tour/tour-step';
import { KelNgUiField } from '@framework/fields/field/field';
import { ColleagueName } from '@framework/frame/colleague/colleague-name';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { lockControl } from '@framework/view-config/switched-fields';
import type { HolidaySwapForm } from './holiday-requests';
import { HolidaysService } from './holidays-service';

/** The form to move single days of a holiday. It is shown in a `GenericFormDialogComponent`. */
@Component({
  selector: 'app-change-holiday',
  imports: [ColleagueName, KelNgUiField, TourStep],
  templateUrl: './change-holiday.html',
  styles: `
    colleague-name:not(:empty) {
      display: block;
      margin-bottom: var(--kel-space-2);
    }

    /* If the new day doesn't fit beside the old one, it moves below, so both stay readable. */
    .day {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--kel-space-2);
    }

    .given-up {
      flex: 2 5.25rem;
      padding-top: var(--kel-space-2);
    }

    .given-up + div {
      flex: 3 calc(5.25rem + 60px);
    }
  `,
})
export class ChangeHoliday extends FormBase<HolidaySwapForm> {
  protected readonly rows = computed(() => {
    const list = this.form().get('holidaysSubs');
    return list instanceof FormArray ? (list.controls as FormGroup[]) : [];
  });
  protected readonly givenUpConfig = computed(() => this.#dateConfig('diaFerias'));
  protected readonly substituteConfig = computed(() => this.#dateConfig('diaSubstituicao'));

  constructor() {
    super();
    const service = inject(HolidaysService);
    this.viewName.set('FenwaGestaoTempoHolidayChange');
    this.service.set(service);
    this.submitFn.set(operationOf(service, 'trocaFeriasNew'));
  }

  override setInitialValueCheck(): void {
    for (const { controls } of this.rows()) lockControl(controls['diaFerias']);
    super.setInitialValueCheck();
  }

  #dateConfig(key: string) {
    const helpText = this.getHelpText(key);
    return { startView: 'month', showOld: false, showHelpText: !!helpText, helpText } as const;
  }
}
