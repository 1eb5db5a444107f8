import { Component, inject, input, viewChild, type OnInit, type TemplateRef } from '@angular/core';
import { ConfigService } from '@core/config/config-service';
import { injectDialog } from '@core/inject-dialog';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { cloneOf } from '@framework/values/clone-of';
import { ColocacaoAddDialog } from './colocacao-add-dialog';
import { areaText, type PlacementRecord } from './placement-record';

@Component({
  selector: 'colocacao-card',
  imports: [ColocacaoAddDialog, RecordCard, RecordScreen, RecordValue],
  templateUrl: './colocacao-card.html',
})
export class ColocacaoCard extends ReadCardBase<PlacementRecord> implements OnInit {
  readonly #config = inject(ConfigService);
  readonly #dialog = injectDialog();

  readonly card = input.required<PlacementRecord>();

  private readonly template = viewChild.required<TemplateRef<unknown>>('ColocacaoForm');
  protected readonly areaText = areaText;
  protected readonly actions: CardAction[] = this.#config.isAppMobile()
    ? []
    : [{ key: 'menuEditar', icon: 'edit', run: () => this.openEditDialog() }];

  override ngOnInit(): void {
    this.content.set(this.card());
    super.ngOnInit();
  }

  openEditDialog(): void {
    if (this.#config.isAppMobile()) return;
    // The form gets a copy: it changes its record before the server has accepted the change.
    const content = cloneOf(this.content());
    const data = {
      mode: 'edit',
      template: this.template(),
      id: content.id,
      content,
      viewConfig: this.viewConfig(),
    };
    // Screen readers name a dialog by its title, but the English view has none: so name it here.
    const ariaLabel = `${this.labelText('menuEditar')} ${this.labelText('N1')}`;
    this.#dialog.open(GenericFormDialogComponent, { data, ariaLabel });
  }
}
