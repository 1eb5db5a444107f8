import { Component, input } from '@angular/core';
import { RecordCards } from '@framework/records/record-cards';
import { LoadState } from '@framework/screens/load-state';
import type { SideList } from './side-list';

/**
 * The cards of a `SideList`, with a title. If there are none, shows a spinner, an error or `noData`
 * instead.
 */
@Component({
  selector: 'side-cards',
  imports: [LoadState, RecordCards],
  template: `
    @if (heading()) {
      <h2 class="kel-card-title">{{ heading() }}</h2>
    }
    @if (list().error() || !rows()) {
      <load-state panel [page]="list()" />
    } @else if (rows()?.length) {
      <record-cards [empty]="false"><ng-content /></record-cards>
    } @else {
      <p class="kel-no-data">{{ noData() }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    h2 {
      margin: var(--kel-space-6) var(--kel-space-2) 0;
    }

    p {
      padding-block: var(--kel-space-6);
    }
  `,
})
export class SideCards {
  readonly list = input.required<SideList>();
  /** `undefined` while the rows are being read. */
  readonly rows = input.required<readonly unknown[] | undefined>();
  readonly heading = input('');
  readonly noData = input('');
}
