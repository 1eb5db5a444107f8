import { Component, computed, inject, input } from '@angular/core';
import { KelNgUiFileButtonMobile } from '@framework/files/mobile/file-button-mobile';
import type { ProcessId } from '@framework/files/wfm-document';
import { RecordField } from './record-field';
import { injectScreenFields, RecordScreen, type EditScreen } from './record-screen';

/**
 * A form's button that attaches files to `upload`, and the field for their description, `fileDesc`.
 * `requireDescription` makes that field mandatory while there are files.
 */
@Component({
  selector: 'record-proof',
  imports: [KelNgUiFileButtonMobile, RecordField],
  template: `
    @if (mayAttach() && fields().control('upload'); as upload) {
      <kel-ng-ui-file-button-mobile
        mode="edit"
        [id]="id()"
        [viewConfig]="screen().viewConfig()"
        [controller]="upload"
        [wfProcId]="process()"
      />
      <record-field key="fileDesc" />
    }
  `,
  styles: `
    :host {
      --kel-least: 11.25rem;
    }

    kel-ng-ui-file-button-mobile {
      margin: var(--kel-space-2) 0 var(--kel-space-4);

      @media (max-width: 599px) {
        display: grid;
        width: 100%;
      }
    }
  `,
  host: { class: 'kel-row', '[attr.id]': 'null' },
})
export class RecordProof {
  /** The element id of the button. */
  readonly id = input<string>();

  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  protected readonly fields = injectScreenFields();
  protected readonly process = computed(() => this.fields().value('wfProcId') as ProcessId);
  protected readonly mayAttach = computed(
    () => this.screen().isEditable('upload') && this.screen().isEditable('attachBtn'),
  );
}
