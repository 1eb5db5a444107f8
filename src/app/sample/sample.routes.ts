import type { Routes } from '@angular/router';

export default [
  // The example screen

  // Fields
  {
    path: 'Campos',
    loadComponent: () => import('./fields/sample-fields').then((m) => m.SampleFields),
  },

  // Files

  // Steppers
] satisfies Routes;
