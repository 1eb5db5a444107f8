import { MediaMatcher } from '@angular/cdk/layout';
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  viewChild,
  type ElementRef,
} from '@angular/core';
import {
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  Legend,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  Title,
  Tooltip,
  type ChartConfiguration,
} from 'chart.js';
import { ConfigService } from '@core/config/config-service';

export type ChartConfig = ChartConfiguration<'bar' | 'line', number[], string>;

/** What a chart's configuration needs from the page, because a canvas can't read it by itself. */
export interface ChartLook {
  /** Turns a CSS colour, such as "var(--mat-sys-primary)", into one that a canvas can use. */
  colour(css: string): string;
  language: string;
}

/**
 * A chart of bars and lines, as high as its element. Show its figures as text too: a screen reader
 * can't read them from the canvas.
 */
@Component({
  selector: 'kel-chart',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<canvas #canvas role="img" [attr.aria-label]="label()"></canvas>',
  styles: `
    :host {
      position: relative;
      display: block;
      min-width: 0;
      height: 15rem;
    }

    // In high-contrast mode, the chart keeps its colours. So it needs the background that suits them.
    canvas {
      background: var(--mat-sys-surface);
      forced-color-adjust: none;
    }
  `,
})
export class KelChart {
  /** The chart is drawn anew whenever a signal that this function reads has changed. */
  readonly config = input.required<(look: ChartLook) => ChartConfig>();
  /** What the picture shows, for a screen reader. */
  readonly label = input.required<string>();

  protected readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  readonly #settings = inject(ConfigService);
  readonly #calm = inject(MediaMatcher).matchMedia('(prefers-reduced-motion: reduce)');

  constructor() {
    Chart.register(BarController, BarElement, LineController, LineElement, PointElement);
    Chart.register(CategoryScale, LinearScale, Legend, Title, Tooltip);
    afterRenderEffect((onCleanup) => {
      const chart = this.#draw(this.canvas().nativeElement);
      onCleanup(() => chart?.destroy());
    });
  }

  #draw(canvas: HTMLCanvasElement): { destroy(): void } | undefined {
    const context = canvas.getContext('2d');
    if (!context) return undefined;
    const colour = (css: string) => {
      canvas.style.color = css;
      return getComputedStyle(canvas).color;
    };
    const language = this.#settings.getLanguage();
    const { options, ...chart } = this.config()({ colour, language });
    Chart.defaults.font.family = `${getComputedStyle(canvas).fontFamily}, sans-serif`;
    // Not bold: a canvas doesn't wait for a font, and the page has rarely loaded the bold one.
    Chart.defaults.plugins.tooltip.titleFont = { weight: 500 };
    return new Chart(context, {
      ...chart,
      options: {
        responsive: true,
        maintainAspectRatio: false,
        locale: language,
        animation: this.#calm.matches ? false : { duration: 250 },
        ...options,
      },
    });
  }
}
