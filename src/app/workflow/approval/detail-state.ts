import { Component, input } from '@angular/core';
import { LoadState, type LoadingScreen } from '@framework/screens/load-state';

interface DetailPage extends LoadingScreen {
  nothingFound(): boolean;
  labelText(key: string): string;
}

/** Shows why a page isn't loaded: a spinner, an error, or a text that there is no such request. */
@Component({
  selector: 'detail-state',
  imports: [LoadState],
  template: `
    @if (page().nothingFound()) {
      <p class="kel-no-data kel-state">{{ page().labelText('noData') }}</p>
    } @else {
      <load-state panel [page]="page()" />
    }
  `,
  styles: `
    :host {
      display: block;
      margin-top: var(--kel-card-gap);
    }

    .kel-state {
      min-height: 160px;
    }
  `,
})
export class DetailState {
  readonly page = input.required<DetailPage>();
}
