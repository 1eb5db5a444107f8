import { Component, computed, inject, input, viewChild, type TemplateRef } from '@angular/core';
import { MatButton } from '@angular/material/button';
import type { MatDialogRef } from '@angular/material/dialog';
import { MatIcon } from '@angular/material/icon';
import { Writes } from '@core/http/writes';
import { injectDialog } from '@core/inject-dialog';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ViewBase } from '@framework/screens/bases/view-base';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { sameEmployee } from '@framework/values/employee-number';
import { asText } from '@framework/values/texts';
import { registerClockIcons } from '../../markings/clock-icons';
import { compactDay } from '../../markings/server-day';
import type { ScheduleDayDetail } from '../schedule-records';
import { HuxNgSchedulesService } from '../schedules-service';
import { ScheduleChange } from './schedule-change';
import { ScheduleForm } from './schedule-form';

/** The working hours on an employee's day, in the event dialog, with a button to change them. */
@Component({
  selector: 'hux-ng-schedule-detail',
  imports: [MatButton, MatIcon, ScheduleForm],
  templateUrl: './schedule-detail.html',
  styleUrl: './schedule-detail.scss',
})
export class ScheduleDetail extends ViewBase {
  readonly #service = inject(HuxNgSchedulesService);
  readonly #dialogs = injectDialog();
  readonly #writes = inject(Writes);
  readonly #colleagues = inject(KelColaboradorService);

  readonly data = input.required<ScheduleDayDetail>();
  /**
   * The dialog that contains this component. It closes after a change that may have been saved,
   * since it would otherwise show old data.
   */
  readonly dialog = input<MatDialogRef<unknown>>();

  protected readonly scheduleForm = viewChild.required<TemplateRef<unknown>>('scheduleForm');
  protected readonly times = computed(() => {
    const { HE1, HS1, HE2, HS2 } = this.data();
    const entry = (hour?: string) => ({ hour, icon: 'clock_entry', label: 'entryLabel' });
    const exit = (hour?: string) => ({ hour, icon: 'clock_exit', label: 'exitLabel' });
    return HE1 ? [entry(HE1), exit(HS1), entry(HE2), exit(HS2)].filter(({ hour }) => hour) : [];
  });

  constructor() {
    super();
    registerClockIcons();
    this.viewName.set(`${this.viewService.getAppName()}Schedules`);
  }

  changeSchedule(): void {
    const { User, person, DataIni, NrMarcacoes, NrMarcacoesMax } = this.data();
    const day = compactDay(DataIni);
    this.#service.setSelected(asText(User), day);
    // The schedule starts empty: the day's code is a daily schedule, but the form takes a weekly or
    // a shift schedule.
    const content = new ScheduleChange(day, 'N', 'S', '', NrMarcacoes, NrMarcacoesMax);
    // An event of the calendar has no `person`. The name is known if the employee is selected.
    const isSelected = sameEmployee(User, this.#colleagues.getSelectedOrOwn());
    const subtitle = person ?? ((isSelected && this.#colleagues.selectedName()) || asText(User));
    const data = { id: 1, mode: 'edit', template: this.scheduleForm(), content, subtitle };
    const { count } = this.#writes;
    this.#dialogs
      .open(GenericFormDialogComponent, { data, autoFocus: false })
      .afterClosed()
      .subscribe((change) => this.#writes.count !== count && this.dialog()?.close(change));
  }
}
