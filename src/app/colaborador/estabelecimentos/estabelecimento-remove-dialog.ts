import { Component, inject } from '@angular/core';
import { MAT_DIALOG_DATA } from '@angular/material/dialog';
import { ownTexts } from '@core/config/own-texts';
import { Removal } from '@framework/records/removal';
import { RemovalDialog } from '@framework/records/removal-dialog';
import type { SchoolRecord } from './school-record';
import { SchoolsService } from './schools-service';

/** The dialog that removes a school. The menu of the school's card doesn't offer it yet. */
@Component({
  selector: 'estabelecimento-remove-dialog',
  imports: [RemovalDialog],
  template: `
    <removal-dialog
      heading="{{ texts().heading }} {{ data.card.estabelecimento?.desc }}"
      [question]="texts().question"
      [cancelLabel]="texts().cancel"
      [removeLabel]="texts().remove"
      [running]="removal.running()"
      (confirmed)="apagar()"
    />
  `,
})
export class EstabelecimentoRemoveDialog {
  readonly #schools = inject(SchoolsService);

  readonly data = inject<{ card: SchoolRecord }>(MAT_DIALOG_DATA);
  protected readonly removal = new Removal();
  protected readonly texts = ownTexts({
    pt: {
      heading: 'Remover',
      question: 'Deseja remover o estabelecimento?',
      cancel: 'CANCELAR',
      remove: 'REMOVER',
    },
    en: {
      heading: 'Remove',
      question: 'Do you want to remove this educational establishment?',
      cancel: 'CANCEL',
      remove: 'REMOVE',
    },
  });

  apagar(): void {
    void this.removal.run(this.data.card, () => this.#schools.del(this.data.card));
  }
}
