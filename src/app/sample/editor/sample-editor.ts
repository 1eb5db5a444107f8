import { Component } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiEditor } from '@framework/editor/editor';

/** The rich-text editor in three set-ups. Nothing is saved. */
@Component({
  selector: 'app-sample-editor',
  imports: [KelNgUiEditor, ReactiveFormsModule],
  templateUrl: './sample-editor.html',
  styles: `
    pre {
      min-height: 1lh;
      margin: 0;
      overflow-wrap: anywhere;
      white-space: pre-wrap;
    }

    h3 {
      margin: var(--kel-space-4) 0 0;
      color: var(--mat-sys-on-surface-variant);
      font: var(--mat-sys-body-small);
    }

    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--kel-card-gap);
    }
  `,
})
export class SampleEditor {
  protected readonly texts = ownTexts({
    pt: {
      whole: 'Editor completo',
      value: 'Valor',
      short: 'Barra curta',
      readOnly: 'Só de leitura',
      fixed: '<p>Este texto <b>não pode</b> ser alterado.</p><ul><li>Pode ser copiado.</li></ul>',
    },
    en: {
      whole: 'Full editor',
      value: 'Value',
      short: 'Short toolbar',
      readOnly: 'Read-only',
      fixed: '<p>This text <b>cannot</b> be changed.</p><ul><li>It can be copied.</li></ul>',
    },
  });

  protected readonly whole = new FormControl('');
  protected readonly short = new FormControl('');
  protected readonly readOnly = new FormControl(this.texts().fixed);
}
