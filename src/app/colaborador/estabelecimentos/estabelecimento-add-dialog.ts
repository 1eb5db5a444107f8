import { Component, inject } from '@angular/core';
import { CardDialog } from '@framework/records/card-dialog';
import { byStart, LookUp } from '@framework/records/look-up';
import { RecordField } from '@framework/records/record-field';
import { RecordScreen } from '@framework/records/record-screen';
import { CardDialogBase } from '@framework/screens/bases/card-dialog-base';
import { SchoolRecord, type SchoolEstablishment } from './school-record';
import { SchoolsService } from './schools-service';

/** Proposes a new school, or a change to one. */
@Component({
  selector: 'estabelecimento-add-dialog',
  imports: [CardDialog, RecordField, RecordScreen],
  template: `
    <card-dialog step="estabelecimentos-ensino-form" [recordScreen]="this">
      <record-field key="estabelecimento" [lookUp]="establishments" />
      <div class="kel-pair">
        <record-field id="estEnsino-dialog-dtInicio" key="dataInicio" type="date" />
        <record-field
          id="estEnsino-dialog-dtFim"
          key="dataFim"
          type="date"
          notBefore="dataInicio"
        />
      </div>
    </card-dialog>
  `,
})
export class EstabelecimentoAddDialog extends CardDialogBase<SchoolRecord> {
  override service = inject(SchoolsService);
  override type = SchoolRecord;
  override hasPreviousVal = !!this.data.card;
  override employeeField = 'nre' satisfies keyof SchoolRecord;

  protected readonly establishments = new LookUp<SchoolEstablishment>({
    code: 'id',
    text: 'desc',
    filter: byStart('desc'),
    read: this.service.getEstabelecimentos,
  });

  override childInit(): void {
    void this.establishments.load();
  }

  /** In an edit form, "visible" means shown as read-only text. This dialog has only inputs. */
  override isVisible(): boolean {
    return false;
  }
}
