import { Component } from '@angular/core';
import { injectDownload } from '@framework/files/inject-download';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { CardBase } from '@framework/screens/bases/card-base';
import type { PersonalDocument } from './document-records';

@Component({
  selector: 'docs-pessoal-card-mobile',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      icon="insert_drive_file"
      [recordScreen]="this"
      [heading]="isVisible('tipoDocumento') && card().tipoDocumento?.descricao"
      [subheading]="isVisible('numero') && card().numero"
      [pending]="oldCard()"
      [actions]="card().link && !workFlow() ? actions : []"
    >
      <record-value key="validade" />
      <record-value key="dataEmissao" />
      <record-value key="entidade" />
    </record-card>
  `,
})
export class DocsPessoalCardMobile extends CardBase<PersonalDocument> {
  readonly #download = injectDownload();

  protected readonly actions: CardAction[] = [
    { key: 'download', icon: 'file_download', run: () => void this.download() },
  ];

  download(): Promise<void> {
    const { link, nome, mime_type } = this.card();
    const address = this.config.getConfigValue('server') + link;
    return this.#download(
      address,
      { filename: nome, mimetype: mime_type },
      this.labelText('downloadMessage'),
    );
  }
}
