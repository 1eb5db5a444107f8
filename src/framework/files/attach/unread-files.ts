import { Component, computed, input, output } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { TryAgain } from '@framework/screens/try-again';
import type { WfmDocument } from '../wfm-document';

/**
 * Says which documents could not be read. If `documents` is empty, not even their names are known.
 */
@Component({
  selector: 'unread-files',
  imports: [TryAgain],
  template: `
    <span role="alert">{{ text() }}</span>
    <try-again (again)="again.emit()" />
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--kel-space-2);
      margin-bottom: var(--kel-space-4);
      color: var(--mat-sys-error);
    }

    span {
      min-width: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class UnreadFiles {
  readonly documents = input.required<readonly WfmDocument[]>();
  readonly again = output();

  readonly #texts = ownTexts({
    pt: { list: 'Não foi possível carregar os anexos.', some: 'Não foi possível carregar:' },
    en: { list: "The attachments couldn't be loaded.", some: "Couldn't load:" },
  });
  protected readonly text = computed(() => {
    const names = this.documents().map(({ fileName }) => fileName);
    return names.length ? `${this.#texts().some} ${names.join(', ')}` : this.#texts().list;
  });
}
