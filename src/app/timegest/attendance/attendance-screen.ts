import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import dayjs, { type Dayjs } from 'dayjs';
import { merge } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { whenNewDay } from '@core/left-open';
import { KelNgUiField } from '@framework/fields/field/field';
import type { ConfigDate } from '@framework/fields/field/field-config';
import { TryAgain } from '@framework/screens/try-again';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { atNoon } from '@framework/values/read-date';
import { readDay } from '../markings/server-day';
import { AttendanceChart } from './attendance-chart';
import type { AttendanceSummary } from './attendance-figures';
import { AttendanceService } from './attendance-service';
import { AttendanceViewBase } from './attendance-view-base';

const DAYS_BACK = 5;

/** The selected employee's planned time, time worked and balance over a period. */
@Component({
  selector: 'assiduidade-mobile',
  imports: [AttendanceChart, KelNgUiField, LoadState, MatIcon, MatIconButton, TryAgain],
  templateUrl: './attendance-screen.html',
  styleUrl: './attendance-screen.scss',
})
export class AttendanceScreen extends AttendanceViewBase<AttendanceSummary | undefined> {
  readonly #service = inject(AttendanceService);
  readonly #reads = new Latest();
  /** The first read of the summary. It is sent in parallel with the request for the view. */
  #early?: Promise<AttendanceSummary | undefined>;

  readonly dataInicio = new FormControl<Dayjs | null>(null);
  readonly dataFim = new FormControl<Dayjs | null>(null);
  readonly loading = signal(true);

  readonly #today = signal(dayjs());
  readonly #changes = toSignal(merge(this.dataInicio.events, this.dataFim.events));
  protected readonly fields = computed(() => {
    this.#changes();
    const today = this.#today();
    const [start, end] = [readDay(this.dataInicio.value), readDay(this.dataFim.value)];
    return [
      this.#field('dataInicio', { maxDate: end ?? today }),
      this.#field('dataFim', { minDate: start, maxDate: today }),
    ];
  });
  protected readonly isEmpty = computed(() => !Object.keys(this.content() ?? {}).length);
  protected readonly labelTime = computed(
    () => this.isVisible('labelTime') && this.getLabel('labelTime'),
  );
  protected readonly texts = ownTexts({
    pt: {
      search: 'Pesquisar',
      readFailed: 'Não foi possível carregar a assiduidade.',
    },
    en: {
      search: 'Search',
      readFailed: "Attendance couldn't be loaded.",
    },
  });

  constructor() {
    super();
    whenStored(() => this.search());
    whenNewDay(() => this.#today.set(dayjs()));
  }

  override beforeGetView(): void {
    super.beforeGetView();
    const today = atNoon(dayjs());
    this.dataInicio.reset(today.subtract(DAYS_BACK, 'day'));
    this.dataFim.reset(today);
    this.#early = this.#read();
  }

  /**
   * The search button calls this as well. `content` is `undefined` if the summary can't be read.
   */
  override async setConfigurations(): Promise<void> {
    const isLatest = this.#reads.begin();
    const read = this.#early ?? this.#read();
    this.#early = undefined;
    this.loading.set(true);
    const summary = await this.unlessOvertaken(read);
    if (!isLatest()) return;
    this.content.set(summary);
    this.loaded.set(true);
    this.loading.set(false);
  }

  protected canSearch(): boolean {
    this.#changes();
    return [this.dataInicio, this.dataFim].every((date) => date.valid && readDay(date.value));
  }

  protected search(): void {
    if (this.canSearch()) void this.setConfigurations();
  }

  #read(): Promise<AttendanceSummary | undefined> {
    return this.#service
      .getResumos(this.colaboradorSelected(), this.dataInicio.value, this.dataFim.value)
      .catch(nothingIfUnread);
  }

  #field(key: 'dataInicio' | 'dataFim', limits: ConfigDate) {
    const helpText = this.getHelpText(key);
    const config: ConfigDate = {
      ...limits,
      helpText,
      showHelpText: !!helpText,
      startView: 'month',
    };
    return { key, control: this[key], config };
  }
}
