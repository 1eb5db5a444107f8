import { booleanAttribute, Component, input } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TryAgain } from './try-again';

/** A `PageBase`, a `ViewBase`, or a plain component with the same members. */
export interface LoadingScreen {
  error(): boolean;
  errorText(): string;
  /** Reads again, and takes `error` back until that has failed too. */
  start(): unknown;
}

/** Stands in for a page or panel that is not loaded: the spinner, or what failed and the way to read it again. */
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
  /** As high as a card or a dialog's content, not as the window. */
  readonly panel = input(false, { transform: booleanAttribute });
}
