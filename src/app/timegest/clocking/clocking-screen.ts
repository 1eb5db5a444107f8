import { Component, computed, inject, signal } from '@angular/core';
import dayjs from 'dayjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { whenLeftOpen } from '@core/left-open';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { AttendanceService } from '../attendance/attendance-service';
import { AttendanceViewBase } from '../attendance/attendance-view-base';
import type { MarkingRecord } from '../markings/clock-marking';
import { DayMarkings } from '../markings/day-markings';
import { ClockButton } from './clock-button';
import { TimeClock } from './time-clock';

/** The clock-in screen: the time, the button, and the signed-in user's markings of today. */
@Component({
  selector: 'marcacao-ponto-mobile',
  imports: [ClockButton, DayMarkings, LoadState],
  templateUrl: './clocking-screen.html',
  styleUrl: './clocking-screen.scss',
  host: { class: 'kel-card' },
})
export class ClockingScreen extends AttendanceViewBase {
  readonly #attendance = inject(AttendanceService);
  readonly #auth = inject(AuthService);
  readonly #config = inject(ConfigService);
  readonly #reads = new Latest();
  readonly #dateMask = ownTexts({ pt: 'dddd, DD [de] MMMM [de] YYYY', en: 'dddd, DD MMMM YYYY' });

  protected readonly clock = new TimeClock('APP');
  /** `undefined` if they could not be read. */
  protected readonly markings = signal<MarkingRecord[] | undefined>([]);
  readonly #now = computed(() => this.clock.now().locale(this.#config.getLanguage()));

  constructor() {
    super();
    whenStored(() => this.readMarkings());
    whenLeftOpen(() => this.readMarkings());
  }

  /** Neither read needs the view, so both start here, in parallel with the view's request. */
  override beforeGetView(): void {
    super.beforeGetView();
    this.acColaborador();
    void this.clock.loadNextDirection();
    this.readMarkings();
  }

  override acColaborador(): void {
    this.colabService.hideColabAutocompleteVisble();
  }

  getHora(): string {
    return this.#now().format('LT');
  }

  getDataFormated(): string {
    return this.#now().format(this.#dateMask());
  }

  marcacao(): void {
    void this.clock.mark();
  }

  protected readMarkings(): void {
    const isLatest = this.#reads.begin();
    void this.#attendance
      .getMarks(this.#auth.getAuthUser().userCode, dayjs())
      .catch(nothingIfUnread)
      .then((markings) => isLatest() && this.markings.set(markings));
  }
}
