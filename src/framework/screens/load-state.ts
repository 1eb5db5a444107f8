import { booleanAttribute, Component, input } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TryAgain } from './try-again';

/** A `PageBase`, a `ViewBase`, or a plain component with the same members. */
export interface LoadingScreen {
  error(): boolean;
  errorText(): string;
  /** Reads again. `error` is false until that fails too. */
  start(): unknown;
}

/**
 * Shows in place of a page or panel that isn't loaded: a spinner or, after a failure, the error
 * text with a button to try again.
 */
@Component({
  selector: 'load-state',
  imports: [KelNgUiPreloader, MatIcon, TryAgain],
  template: `
    @if (page().error()) {
      <div class="kel-state" role="alert">
        <mat-icon>error</mat-icon>
        <p>{{ page().errorText() }}</p>
        <try-again (again)="page().start()" />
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

    :host(.panel) {
      --kel-preloader-height: 160px;

      display: block;

      kel-ng-ui-preloader {
        padding-top: 0;
      }

      .kel-state {
        min-height: 160px;
        font: var(--mat-sys-body-medium);
      }
    }
  `,
  host: { '[class.panel]': 'panel()' },
})
export class LoadState {
  readonly page = input.required<LoadingScreen>();
  /** Makes it as high as a card or a dialog's content. By default it's as high as a page. */
  readonly panel = input(false, { transform: booleanAttribute });
}
