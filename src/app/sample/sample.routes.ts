import type { Routes } from '@angular/router';

export default [
  // The example screen

  // Fields

  // Files

  // Steppers
] satisfies Routes;
