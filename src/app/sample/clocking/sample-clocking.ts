import { Component, inject, signal } from '@angular/core';
import { FormControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import dayjs from 'dayjs';
import { AttendanceService } from '@app/timegest/attendance/attendance-service';
import { ClockingCard } from '@app/timegest/clocking/clocking-card';
import {
  MarkingsEditDialog,
  type MarkingsEditData,
} from '@app/timegest/markings/markings-edit-dialog';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { injectDialog } from '@core/inject-dialog';
import { KelNgUiDatepicker } from '@framework/fields/date/datepicker';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { RecordCards } from '@framework/records/record-cards';
import { ISO_MASK } from '@framework/values/date-formats';

/** The clock-in card, and the corrections dialog for a chosen day. */
@Component({
  selector: 'sample-clocking',
  imports: [ClockingCard, KelNgUiDatepicker, MatButton, RecordCards],
  providers: [AttendanceService],
  template: `
    <record-cards [empty]="false">
      <section class="kel-card">
        <h2 class="kel-card-title">{{ card.loaded() ? card.labelText('title') : '…' }}</h2>
        <marcacaoPonto #card />
      </section>
      <section class="kel-card">
        <h2 class="kel-card-title">{{ texts().title }}</h2>
        <kel-ng-ui-datepicker isRequired [controller]="day" [label]="texts().day" [max]="today" />
        <button
          matButton
          type="button"
          disabledInteractive
          [disabled]="reading()"
          (click)="correct()"
        >
          {{ texts().correct }}
        </button>
      </section>
    </record-cards>
  `,
})
export class SampleClocking {
  readonly #attendance = inject(AttendanceService);
  readonly #colleague = inject(KelColaboradorService);
  readonly #dialogs = injectDialog();

  protected readonly today = dayjs();
  protected readonly day = new FormControl(this.today.subtract(1, 'day'), { nonNullable: true });
  protected readonly reading = signal(false);
  protected readonly texts = ownTexts({
    pt: { title: 'Marcações de um dia', day: 'Dia', correct: 'Corrigir marcações' },
    en: { title: 'A day’s markings', day: 'Day', correct: 'Correct markings' },
  });

  constructor() {
    this.#colleague.showColabAutocompleteVisble();
  }

  protected async correct(): Promise<void> {
    if (this.reading() || this.day.invalid) return;
    this.reading.set(true);
    const date = this.day.value.format(ISO_MASK);
    const markings = await this.#attendance
      .getMarks(this.#colleague.getSelectedOrOwn(), date)
      .catch(nothingIfUnread);
    this.reading.set(false);
    if (!markings) return;
    const data: MarkingsEditData = { mode: 'EDIT', markings, date };
    this.#dialogs.open(MarkingsEditDialog, { data });
  }
}
