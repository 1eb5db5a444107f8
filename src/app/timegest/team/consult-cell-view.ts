import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { ConsultCell } from './consult-cells';

/** What one day of one employee shows: a marker, strips, or the dash of a day off. */
@Component({
  selector: 'consult-cell',
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './consult-cell-view.html',
  styleUrl: './consult-cell-view.scss',
})
export class ConsultCellView {
  readonly cell = input.required<ConsultCell>();
  /** Tab goes through the strips of the grid's active cell alone. */
  readonly stripTabIndex = input(-1);
  /** The code of the strip that was pressed. */
  readonly opened = output<string>();
}
