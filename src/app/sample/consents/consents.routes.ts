import { inject } from '@angular/core';
import type { Routes } from '@angular/router';
import { RgpdAccessGuard } from '@framework/consents/rgpd-access-guard';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';

/** Hides the colleague picker: none of these pages is about the selected employee. */
function withoutPicker(): true {
  inject(KelColaboradorService).hideColabAutocompleteVisble();
  return true;
}

export const userRoutes: Routes = [
  {
    path: '',
    canActivate: [withoutPicker],
    loadComponent: () =>
      import('@framework/consents/user/rgpd-user').then((m) => m.KelNgUiRgpdUser),
  },
];

export const adminRoutes: Routes = [
  {
    path: '',
    canActivate: [RgpdAccessGuard, withoutPicker],
    children: [
      {
        path: '',
        loadComponent: () =>
          import('@framework/consents/admin/rgpd-admin').then((m) => m.KelNgUiRgpdAdmin),
      },
      {
        path: 'RgpdForm',
        loadComponent: () =>
          import('@framework/consents/form/rgpd-form').then((m) => m.KelNgUiRgpdForm),
      },
    ],
  },
];
