import { Component, input } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import type { PageBase } from './bases/page-base';

/** Stands in for a page that is not loaded: the spinner, or what failed and what to do. */
@Component({
  selector: 'load-state',
  imports: [KelNgUiPreloader, MatIcon],
  template: `
    @if (page().error() && !page().loading()) {
      <div class="kel-state" role="alert">
        <mat-icon>error</mat-icon>
        <p>{{ page().errorText() }}<br />{{ retry() }}</p>
      </div>
    } @else {
      <kel-ng-ui-preloader />
    }
  `,
  styles: `
    kel-ng-ui-preloader {
      padding-top: var(--kel-card-gap);
    }

    mat-icon {
      width: 40px;
      height: 40px;
      color: var(--mat-sys-error);
      font-size: 40px;
    }

    p {
      margin: 0;
    }
  `,
})
export class LoadState {
  readonly page = input.required<Pick<PageBase, 'error' | 'loading' | 'errorText'>>();

  protected readonly retry = ownTexts({
    pt: 'Volte a abrir este ecrã para tentar de novo.',
    en: 'Open this screen again to retry.',
  });
}
