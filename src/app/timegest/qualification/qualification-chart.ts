import { Component, computed, input } from '@angular/core';
import type { Dayjs } from 'dayjs';
import { ownTexts } from '@core/config/own-texts';
import { injectCalendarTexts } from '@framework/calendar/events/calendar-texts';
import { KelChart, type ChartConfig, type ChartLook } from '@framework/charts/chart';
import { FormBase } from '@framework/screens/bases/form-base';
import { segmentsOf, type DayResume } from './day-segments';

/**
 * The periods of one day, in one stacked bar. It is a form only because
 * `GenericFormDialogComponent` requires one, and saves nothing.
 */
@Component({
  selector: 'app-qualificacao-chart',
  imports: [KelChart],
  template: `
    @if (loaded() && segments().length) {
      <kel-chart #qualificChart [config]="chart" [label]="heading()" />
      <dl>
        @for (segment of segments(); track $index) {
          <dt>{{ labelText(segment.legendKey) }}</dt>
          <dd>{{ segment.label }}</dd>
        }
      </dl>
    } @else if (loaded() && isVisible('noDataQualificacaoPeriodos')) {
      <p class="kel-no-data">{{ labelText('noDataQualificacaoPeriodos') }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      min-height: 15rem;
    }

    dl {
      display: grid;
      grid-template-columns: auto 1fr;
      gap: var(--kel-space-1) var(--kel-space-4);
      margin: var(--kel-space-4) 0 0;
    }

    dd {
      margin: 0;
      color: var(--mat-sys-on-surface);
    }
  `,
})
export class QualificationChart extends FormBase<DayResume> {
  readonly diaQualificacao = input<Dayjs>();

  readonly #dates = injectCalendarTexts();
  readonly #describe = ownTexts({
    pt: (from: string, to: string, duration: string) => `${from} a ${to} duração ${duration}`,
    en: (from, to, duration) => `${from} to ${to}, lasting ${duration}`,
  });

  protected readonly segments = computed(() => segmentsOf(this.content() ?? {}, this.#describe()));
  protected readonly heading = computed(() => {
    const { language, dayMask } = this.#dates();
    const day = this.diaQualificacao()?.locale(language).format(dayMask) ?? '';
    return `${this.labelText('tituloEcra2Chart1')} ${day}`;
  });

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempoQualificacaoChart');
  }

  override ngOnInit(): void {
    if (this.content()) super.ngOnInit();
  }

  /** Hides the confirm button of the general view, since there is nothing to confirm here. */
  override isVisible(key: string): boolean {
    return key !== 'confirmBtn' && super.isVisible(key);
  }

  override needsChange(): boolean {
    return false;
  }

  protected readonly chart = ({ colour }: ChartLook): ChartConfig => {
    const segments = this.segments();
    const fontColor = colour('var(--mat-sys-on-surface)');
    const datasets = segments.map((segment) => ({
      label: segment.label,
      data: segment.data,
      backgroundColor: colour(segment.colour),
      borderColor: colour('var(--mat-sys-surface)'),
      borderWidth: 1,
      barThickness: 60,
    }));
    const legend = segments
      .map(({ legendKey, duration }, datasetIndex) => ({
        text: `${this.labelText(legendKey)} ${duration}`,
        fillStyle: datasets[datasetIndex].backgroundColor,
        strokeStyle: datasets[datasetIndex].backgroundColor,
        lineWidth: 2,
        fontColor,
        datasetIndex,
      }))
      .filter(({ datasetIndex }) => segments[datasetIndex].duration);
    return {
      type: 'bar',
      data: { labels: [''], datasets },
      options: {
        indexAxis: 'y',
        scales: { x: { stacked: true, ticks: { display: false } }, y: { stacked: true } },
        plugins: {
          title: { display: true, text: this.heading(), color: fontColor, font: { weight: 500 } },
          legend: {
            position: 'bottom',
            labels: {
              boxWidth: 12,
              generateLabels: (chart) =>
                legend.map((one) => ({
                  ...one,
                  hidden: !chart.isDatasetVisible(one.datasetIndex),
                })),
            },
          },
          tooltip: {
            mode: 'index',
            intersect: true,
            filter: ({ raw }) => !!raw,
            callbacks: { label: ({ dataset }) => dataset.label },
          },
        },
      },
    };
  };
}
