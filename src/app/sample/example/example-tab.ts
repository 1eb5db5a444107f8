import { Component, inject, type TemplateRef } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { injectDialog } from '@core/inject-dialog';
import { operationOf } from '@framework/screens/bases/call-service';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { EmployeeRecordTabBase } from '@app/colaborador/bases/employee-record-tab-base';
import { RecordTab } from '@app/colaborador/record-tab/record-tab';
import { EXAMPLE_VIEW, type BusinessCard } from './business-card';
import { BusinessCardService } from './business-card-service';
import { ExampleForm } from './example-form';
import { ExampleNoteForm } from './example-note-form';
import { ExampleView } from './example-view';

@Component({
  selector: 'example-tab',
  imports: [ExampleForm, ExampleNoteForm, ExampleView, MatButton, RecordTab],
  templateUrl: './example-tab.html',
  styles: 'button { margin-top: var(--kel-card-gap) }',
})
export class ExampleTab extends EmployeeRecordTabBase<BusinessCard> {
  readonly #dialog = injectDialog();

  override service = inject(BusinessCardService);
  override getFunc = operationOf(this.service, 'getCartao');
  // A card is saved at once: no change to it ever waits for approval.
  override usePrt = false;
  override tabName = EXAMPLE_VIEW;

  protected openNote(template: TemplateRef<unknown>): void {
    const data = { template, viewConfig: this.viewConfig(), content: { cadNre: this.getParam } };
    this.#dialog.open(GenericFormDialogComponent, { data });
  }
}
