import type { TooltipItem } from 'chart.js';
import type { ChartConfig, ChartLook } from '@framework/charts/chart';
import { getHourFormat, SERIES, type AttendanceFigures, type Series } from './attendance-figures';

export type SeriesNames = Record<Series, string>;

const PLANNED = 'var(--kel-series-planned)';
const WORKED = 'var(--kel-series-worked)';
const BALANCE = 'var(--kel-series-balance)';
const SHEET = 'var(--mat-sys-surface)';

/** Planned bars are hollow and worked ones solid, so that nobody has to tell colours apart. */
const LOOKS: Record<Series, [border: string, fill: string]> = {
  planned: [PLANNED, 'var(--kel-series-planned-fill)'],
  worked: [WORKED, WORKED],
  accumulated: [BALANCE, BALANCE],
};

function series(name: Series, label: string, data: number[], { colour }: ChartLook) {
  const [borderColor, backgroundColor] = LOOKS[name].map(colour);
  return {
    label,
    data,
    borderColor,
    backgroundColor,
    hoverBorderColor: borderColor,
    hoverBackgroundColor: backgroundColor,
    borderWidth: 2,
    borderRadius: 3,
  };
}

function axes({ colour }: ChartLook) {
  const color = colour('var(--mat-sys-on-surface-variant)');
  const [zero, line] = ['var(--mat-sys-outline)', 'var(--mat-sys-background)'].map(colour);
  const border = { display: false };
  return {
    x: { border, grid: { display: false }, ticks: { color, font: { size: 10 } } },
    y: {
      border,
      grid: { color: ({ tick }: { tick?: { value: number } }) => (tick?.value ? line : zero) },
      ticks: { color },
    },
  };
}

const callbacks = {
  label: ({ dataset, raw }: TooltipItem<'bar' | 'line'>) =>
    `${dataset.label} : ${getHourFormat(Number(raw))}`,
};

/** One bar for all that was planned, and one for all that was worked. */
export function totalsChart(
  { totals: { planned, worked, accumulated } }: AttendanceFigures,
  names: SeriesNames,
  labels: string[],
  look: ChartLook,
): ChartConfig {
  const values = { planned: [planned, 0, 0], worked: [0, worked, 0], accumulated: [] };
  const { x, y } = axes(look);
  // The axis ends at the totals, which are rarely round numbers. Hide the second label and the last
  // but one (except 0), since they could overlap the labels at the ends.
  const callback = (value: string | number, index: number, { length }: unknown[]) =>
    value && (index === 1 || index === length - 2)
      ? ''
      : value.toLocaleString(look.language, { maximumFractionDigits: 1 });
  return {
    type: 'bar',
    data: {
      labels,
      datasets: SERIES.map((name) => ({
        ...series(name, names[name], values[name], look),
        barThickness: 20,
      })),
    },
    options: {
      scales: {
        x: { ...x, stacked: true },
        y: {
          ...y,
          min: Math.min(accumulated, 0),
          max: Math.max(planned, worked) || 1,
          ticks: { ...y.ticks, callback },
        },
      },
      plugins: {
        legend: { display: false },
        tooltip: { callbacks, filter: (item) => item.dataIndex === item.datasetIndex },
      },
    },
  };
}

/** Two bars for each day, under the line of the accumulated balance. */
export function perDayChart(
  { days }: AttendanceFigures,
  names: SeriesNames,
  look: ChartLook,
): ChartConfig {
  const [planned, worked, accumulated] = SERIES.map((name) => {
    const values = days.map((day) => day[name]);
    return series(name, names[name], values, look);
  });
  const bar = { maxBarThickness: 20, order: 1 };
  const line = {
    type: 'line' as const,
    fill: false,
    pointRadius: days.length > 16 ? 2 : 4,
    pointHitRadius: 8,
    pointBackgroundColor: look.colour(SHEET),
    pointBorderColor: look.colour('var(--mat-sys-on-surface-variant)'),
  };
  return {
    type: 'bar',
    data: {
      labels: days.map(({ label }) => label),
      datasets: [
        { ...planned, ...bar },
        { ...worked, ...bar },
        { ...accumulated, ...line },
      ],
    },
    // The legend is HTML text below the canvas: there it can wrap, and screen readers can read it.
    options: {
      scales: axes(look),
      plugins: { legend: { display: false }, tooltip: { callbacks } },
    },
  };
}
