import type { Host } from '../../shell/environment';

/** The sample area of the demo build: it shows the framework's parts, added as any host would. */
export const sampleHost: Host = {
  routes: [{ path: 'Amostras', loadChildren: () => import('./sample.routes') }],
  views: [
    // The example screen

    // Fields

    // Files

    // Steppers
  ],
};
