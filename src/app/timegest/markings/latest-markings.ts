import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ownTexts } from '@core/config/own-texts';
import { asRows, nothingIfUnread } from '@core/http/read-reply';
import { whenLeftOpen } from '@core/left-open';
import { RecordCards } from '@framework/records/record-cards';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { fieldOf } from '@framework/values/field-of';
import { AttendanceService } from '../attendance/attendance-service';
import { AttendanceViewBase } from '../attendance/attendance-view-base';
import type { MarkingRecord } from './clock-marking';
import { DayMarkings } from './day-markings';
import { compactDay } from './server-day';

/** The selected employee's markings of the last few days, starting with the latest day. */
@Component({
  selector: 'marcacoes-mobile',
  imports: [DayMarkings, LoadState, RecordCards],
  template: `
    @if (loaded()) {
      <record-cards [empty]="!days().length" [noData]="getLabel('noData')">
        @for (day of days(); track $index) {
          <section class="kel-card">
            <assiduidadeMarcacoes
              [date]="day.date"
              [marcacoes]="day.markings"
              [viewConfig]="viewConfig()"
            />
          </section>
        }
      </record-cards>
    } @else {
      <load-state [page]="this" />
    }
  `,
})
export class LatestMarkings extends AttendanceViewBase<unknown[] | undefined> {
  readonly #service = inject(AttendanceService);
  readonly #stored = whenStored(() => void this.start());
  readonly #readFailedText = ownTexts({
    pt: 'Não foi possível carregar as marcações.',
    en: "The clockings couldn't be loaded.",
  });

  /**
   * The server sends a day as a list of markings, as a single marking, or as a record with `Marks`.
   */
  protected readonly days = computed(() =>
    (this.content() ?? [])
      .map((entry) => asRows<MarkingRecord>(fieldOf(entry, 'Marks') ?? entry) ?? [])
      .filter((markings) => markings.length)
      .map((markings) => ({ markings, date: compactDay(markings[0].Data) }))
      .sort((a, b) => b.date.localeCompare(a.date)),
  );

  constructor() {
    super();
    const readAgain = async () => {
      const read = firstValueFrom(this.#service.getMarksList()).catch(nothingIfUnread);
      const days = await this.unlessOvertaken(read);
      if (days) this.content.set(days);
    };
    // Users return here to see whether a clocking at a terminal was recorded, so load again.
    whenLeftOpen(readAgain);
    // If their session has ended, that read fails, so repeat it after the sign-in.
    inject(AuthService).holdEnded.pipe(filter(Boolean), takeUntilDestroyed()).subscribe(readAgain);
  }

  override setConfigurations(): void {
    const read = this.#stored.latest(() => firstValueFrom(this.#service.getMarksList()));
    void this.showWhenRead(read, (days) => this.content.set(days));
  }

  protected override defaultErrorText(): string {
    return this.#readFailedText();
  }
}
