import { Component, computed, input } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { KelChart, type ChartLook } from '@framework/charts/chart';
import { asText } from '@framework/values/texts';
import { perDayChart, totalsChart, type SeriesNames } from './attendance-chart-configs';
import { figuresOf, getHourFormat, SERIES, type AttendanceSummary } from './attendance-figures';

/** Planned and worked time: the totals of a period, or each of its days. */
@Component({
  selector: 'assiduidadeBarChart',
  imports: [KelChart],
  templateUrl: './attendance-chart.html',
  styleUrl: './attendance-chart.scss',
  host: { '[class.totals]': 'lowDensity()' },
})
export class AttendanceChart {
  readonly contentEdit = input<AttendanceSummary>();
  readonly labelPrevisto = input('', { transform: asText });
  readonly labelRealizado = input('', { transform: asText });
  readonly labelAcumulado = input('', { transform: asText });
  readonly labelSaldo = input('', { transform: asText });
  /** The prefix of each series' label. If it's empty, the legend and tooltips have no labels. */
  readonly labelTime = input('', { transform: asText });
  /** Shows the totals instead of the days. */
  readonly lowDensity = input(false);

  readonly getHourFormat = getHourFormat;

  protected readonly series = SERIES;
  protected readonly figures = computed(() => figuresOf(this.contentEdit()));
  protected readonly labels = computed<SeriesNames>(() => ({
    planned: this.labelPrevisto(),
    worked: this.labelRealizado(),
    accumulated: this.labelAcumulado(),
  }));
  protected readonly names = computed(() => {
    const [planned, worked, accumulated] = SERIES.map(
      (name) => this.labelTime() && `${this.labelTime()} ${this.labels()[name]}`,
    );
    return { planned, worked, accumulated };
  });
  protected readonly totals = computed(() => {
    const { planned, worked, balance } = this.figures().totals;
    const caption = (name: keyof SeriesNames) => this.names()[name] || this.labels()[name];
    return [
      { key: 'planned', hours: planned, caption: caption('planned') },
      { key: 'worked', hours: worked, caption: caption('worked') },
      { key: 'accumulated', hours: balance, caption: this.labelSaldo() },
    ];
  });
  protected readonly texts = ownTexts({
    pt: {
      totals: 'Gráfico dos totais do período',
      perDay: 'Gráfico dos tempos de cada dia',
      table: 'Valores por dia',
      day: 'Dia',
    },
    en: {
      totals: 'Chart of period totals',
      perDay: 'Chart of hours per day',
      table: 'Figures by day',
      day: 'Day',
    },
  });

  protected readonly config = (look: ChartLook) =>
    this.lowDensity()
      ? totalsChart(
          this.figures(),
          this.names(),
          [this.labelPrevisto(), this.labelRealizado()],
          look,
        )
      : perDayChart(this.figures(), this.names(), look);
}
