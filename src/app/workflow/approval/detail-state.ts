import { Component, input } from '@angular/core';
import { LoadState, type LoadingScreen } from '@framework/screens/load-state';

interface DetailPage extends LoadingScreen {
  nothingFound(): boolean;
  labelText(key: string): string;
}

/** Stands in for a page that is not loaded: the spinner, what failed, or that there is no such request. */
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
