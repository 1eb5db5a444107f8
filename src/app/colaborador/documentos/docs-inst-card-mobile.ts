import { Component, computed } from '@angular/core';
import { injectDownload } from '@framework/files/inject-download';
import { RecordCard, type CardPress } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { CardBase } from '@framework/screens/bases/card-base';
import type { InstitutionalDocument } from './document-records';

@Component({
  selector: 'docs-inst-card-mobile',
  imports: [RecordCard, RecordScreen, RecordValue],
  template: `
    <record-card
      [icon]="press() ? 'file_download' : 'insert_drive_file'"
      [recordScreen]="this"
      [heading]="isVisible('descricao') && card().descricao"
      [subheading]="isVisible('ano') && card().ano"
      [press]="press()"
    >
      <div cardAside><record-value key="tipoDocumento" path="tipoDocumento.descricao" /></div>
    </record-card>
  `,
  styles: `
    record-card {
      --kel-least: 6rem;
    }

    div {
      --mat-sys-body-large: var(--mat-sys-body-medium);
      --kel-value-wrap: break-word;

      flex: none;
      /* As wide as the longest word of the document's type, which leaves room for the title. */
      width: min-content;
      min-width: 5.5rem;
      max-width: 100%;
      margin: 0 0 calc(-1 * var(--kel-space-4)) auto;
      padding-left: var(--kel-space-2);
      text-align: end;
    }
  `,
})
export class DocsInstCardMobile extends CardBase<InstitutionalDocument> {
  readonly #download = injectDownload();

  protected readonly press = computed<CardPress | undefined>(() =>
    this.card().link
      ? { label: this.labelText('download'), run: () => void this.download() }
      : undefined,
  );

  async download(): Promise<void> {
    const { link, nome, mime_type } = this.card();
    if (!link) return;
    await this.#download(
      link,
      { filename: nome, mimetype: mime_type },
      this.labelText('downloadMessage'),
    );
  }
}
