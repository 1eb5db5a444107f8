import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { ConsultCell } from './consult-cells';

/** One employee's day in the team grid: a marker, strips, or a dash on a day off. */
@Component({
  selector: 'consult-cell',
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './consult-cell-view.html',
  styleUrl: './consult-cell-view.scss',
})
export class ConsultCellView {
  readonly cell = input.required<ConsultCell>();
  /** The tab index of the strips. The Tab key only reaches those of the grid's active cell. */
  readonly stripTabIndex = input(-1);
  /** The code of the clicked strip. */
  readonly opened = output<string>();
}
