import { Component, inject, InjectionToken } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { DEPLOYMENT } from '../config/deployment';
import { ownTexts } from '../config/own-texts';
import { SESSION_ENDED, tellsLostSession } from '../lost-session';

export interface SnackbarData {
  /** "\n" separates its lines. */
  message: string;
  /** Chooses the icon. */
  status?: number;
  /** The number of a posted error report. */
  errorId?: number | string;
  /** The message isn't kept for a user who leaves the page. */
  isPassing?: boolean;
  action?: { label: string; event(params: unknown): unknown; params?: unknown };
}

export const SNACKBAR_DATA = new InjectionToken<SnackbarData>('message');

function iconOf(status: number): string {
  if (!(Math.abs(status) <= 3)) return '';
  if (status === 0) return 'warning';
  return status < 0 ? 'error' : 'check';
}

@Component({
  selector: 'kel-ng-http-snackbar',
  imports: [MatButton],
  host: { popover: 'manual' },
  templateUrl: './snackbar.html',
  styleUrl: './snackbar.scss',
})
export class KelNgHttpSnackbar {
  protected readonly data = inject(SNACKBAR_DATA);
  protected readonly supportEmail = inject(DEPLOYMENT).supportEmail;
  protected readonly report = ownTexts({
    pt: {
      heading: 'Erro inesperado do sistema.',
      number: 'Reporte a ocorrência registada com o número',
      address: 'através do e-mail',
    },
    en: {
      heading: 'Unexpected system error.',
      number: 'Report error number',
      address: 'by email to',
    },
  });
  // Screens pass on the status of a procedure's record, which may be a text.
  protected readonly icon = this.data.status == null ? null : iconOf(Number(this.data.status));
  readonly #sessionEnded = ownTexts(SESSION_ENDED);
  protected readonly lines = (this.data.message ?? '')
    .split('\n')
    .filter((line) => line.trim())
    .map((line) => (tellsLostSession(line) ? this.#sessionEnded() : line));
}
