import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, TemplateRef } from '@angular/core';
import { LoadState } from '@framework/screens/load-state';
import type { EmployeeRecordTabBase } from '../bases/employee-record-tab-base';
import { ViewModeSwitch } from './view-mode-switch';

/**
 * The frame of a tab with one record. Shows a spinner or an error, then the view/edit switch, and
 * below it the read view or the form. Pass these two as the templates `#read` and `#edit`; both get
 * the record.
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
  /** A further condition for the badge that marks a pending change. */
  readonly monitorFunction = input<unknown>(true);

  protected readonly read = contentChild.required('read', { read: TemplateRef });
  protected readonly edit = contentChild.required('edit', { read: TemplateRef });
  protected readonly mayEdit = computed(
    () => this.tab().loaded() && this.tab().isVisible('switch') && this.tab().isVisible('fab'),
  );
}
