import { Component, inject, input } from '@angular/core';
import { KelNgUiFileButtonMobile } from '@framework/files/mobile/file-button-mobile';
import type { ProcessId, WfmDocument } from '@framework/files/wfm-document';
import type { ViewConfig } from '@framework/view-config/view-config';
import { RecordScreen, type ReadScreen } from './record-screen';
import { RecordValue } from './record-value';

interface DocumentsScreen extends ReadScreen {
  viewConfig(): ViewConfig | undefined;
  content(): { wfProcId: ProcessId; fileDesc: string };
}

/** In a read view: the documents of a pending change, and their description. */
@Component({
  selector: 'record-documents',
  imports: [KelNgUiFileButtonMobile, RecordValue],
  template: `
    @if (screen().content().wfProcId; as process) {
      @if (screen().isVisible('attachBtn')) {
        <kel-ng-ui-file-button-mobile
          mode="view"
          [id]="id()"
          [viewConfig]="screen().viewConfig()"
          [wfProcId]="process"
          (docsChange)="onDocsChange($event)"
        />
      }
      <record-value key="fileDesc" />
    }
  `,
  styles: `
    kel-ng-ui-file-button-mobile:not(:empty) {
      margin-bottom: var(--kel-space-4);
    }
  `,
  host: { '[attr.id]': 'null' },
})
export class RecordDocuments {
  /** The element id of the button. */
  readonly id = input<string>();

  protected readonly screen = inject<RecordScreen<DocumentsScreen>>(RecordScreen).recordScreen;

  onDocsChange(documents: WfmDocument[]): void {
    this.screen().content().fileDesc = documents.at(-1)?.description ?? '';
  }
}
