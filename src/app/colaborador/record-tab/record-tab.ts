import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, TemplateRef } from '@angular/core';
import { LoadState } from '@framework/screens/load-state';
import type { EmployeeRecordTabBase } from '../bases/employee-record-tab-base';
import { ViewModeSwitch } from './view-mode-switch';

/**
 * What every tab with one record shows: the spinner or the failure, then the switch above the read
 * view or the form. Those two are its templates `#read` and `#edit`, which get the record.
 */
@Component({
  selector: 'record-tab',
  imports: [LoadState, NgTemplateOutlet, ViewModeSwitch],
  templateUrl: './record-tab.html',
  styles: `
    :host {
      display: block;
    }

    .no-switch {
      height: var(--kel-card-gap);
    }
  `,
})
export class RecordTab {
  readonly tab = input.required<EmployeeRecordTabBase>();
  /** The switch's step in a guided tour. */
  readonly step = input('switch');
  /** A further condition for the badge. */
  readonly monitorFunction = input<unknown>(true);

  protected readonly read = contentChild.required('read', { read: TemplateRef });
  protected readonly edit = contentChild.required('edit', { read: TemplateRef });
  protected readonly mayEdit = computed(
    () => this.tab().loaded() && this.tab().isVisible('switch') && this.tab().isVisible('fab'),
  );
}
