import { Component, inject, type TemplateRef } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { injectDialog } from '@core/inject-dialog';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { EmployeeRecordTabBase } from '@app/colaborador/bases/employee-record-tab-base';
import { BusinessCardService, EXAMPLE_VIEW, type BusinessCard } from './business-card-service';
import { ExampleForm } from './example-form';
import { ExampleNoteForm } from './example-note-form';
import { ExampleView } from './example-view';

@Component({
  selector: 'example-tab',
  imports: [ExampleForm, ExampleNoteForm, ExampleView, KelNgUiPreloader, MatButton, MatSlideToggle],
  templateUrl: './example-tab.html',
  styles: `
    mat-slide-toggle {
      margin-block: var(--kel-space-3);
    }

    .kel-card {
      max-width: 600px;
    }

    .kel-no-data {
      padding-block: var(--kel-space-12);
    }
  `,
})
export class ExampleTab extends EmployeeRecordTabBase<BusinessCard> {
  readonly #dialog = injectDialog();

  override service = inject(BusinessCardService);
  override usePrt = false;

  constructor() {
    super();
    this.viewName.set(EXAMPLE_VIEW);
  }

  protected openNote(template: TemplateRef<unknown>): void {
    const data = { template, viewConfig: this.viewConfig(), content: { cadNre: this.getParam } };
    this.#dialog
      .open(GenericFormDialogComponent, { data, width: '480px' })
      .afterClosed()
      .subscribe((saved) => saved && this.refreshNoLoader());
  }
}
