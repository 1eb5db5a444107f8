import type { Routes } from '@angular/router';

export default [
  // The example screen
  {
    path: 'Exemplo',
    loadComponent: () => import('./example/example-screen').then((m) => m.ExampleScreen),
  },

  // Fields
  {
    path: 'Campos',
    loadComponent: () => import('./fields/sample-fields').then((m) => m.SampleFields),
  },

  // Files

  // Approvals
  {
    path: 'Aprovacoes',
    loadComponent: () => import('./approvals/sample-approvals').then((m) => m.SampleApprovals),
  },

  // Steppers
  {
    path: 'Passos',
    loadComponent: () => import('./steps/steps-sample').then((m) => m.StepsSample),
  },
] satisfies Routes;
