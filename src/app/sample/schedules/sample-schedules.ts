import { Component, signal } from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { ownTexts } from '@core/config/own-texts';
import { SchedulesGrid } from '@app/timegest/schedules/grid/schedules-grid';

/** Shows the three variants of the wide schedules grid, which no screen of the time area uses. */
@Component({
  selector: 'app-sample-schedules',
  imports: [MatButtonToggleModule, SchedulesGrid],
  template: `
    <mat-button-toggle-group hideSingleSelectionIndicator [(value)]="use">
      @for (name of names(); track $index) {
        <mat-button-toggle [value]="$index">{{ name }}</mat-button-toggle>
      }
    </mat-button-toggle-group>
    @switch (use()) {
      @case (0) {
        <hux-ng-schedules mode="M" by="User" />
      }
      @case (1) {
        <hux-ng-schedules mode="M" by="Schedule" />
      }
      @default {
        <hux-ng-schedules mode="Y" by="Schedule" [selection]="true" />
      }
    }
  `,
})
export class SampleSchedules {
  protected readonly use = signal(0);
  protected readonly names = ownTexts({
    pt: ['Por pessoa', 'Por horário', 'Planear turnos'],
    en: ['By person', 'By schedule', 'Plan shifts'],
  });
}
