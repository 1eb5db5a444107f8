import { Component, inject } from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import type { RestBalanceRecord } from '../events/event-records';
import { balanceText } from '../events/rest-texts';

/** The days whose compensatory rest has not been taken yet. */
@Component({
  selector: 'rest-resume',
  imports: [MatButton, MatDialogModule, MatIcon, MatIconButton],
  template: `
    <div class="header">
      <h2 mat-dialog-title>{{ texts().title }}</h2>
      <button matIconButton [attr.aria-label]="texts().close" (click)="dialogClose()">
        <mat-icon>close</mat-icon>
      </button>
    </div>
    <mat-dialog-content tabindex="0">
      @for (record of records; track $index) {
        <dl>
          <dt>{{ texts().day }}</dt>
          <dd>{{ record.CONTEXT_DAY }}</dd>
          <dt>{{ texts().balance }}</dt>
          <dd>{{ getBalance(record) }}</dd>
        </dl>
      } @empty {
        <p>{{ texts().none }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton cdkFocusInitial (click)="dialogClose()">{{ texts().close }}</button>
    </mat-dialog-actions>
  `,
  styles: `
    .header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding-right: var(--kel-space-3);
    }

    mat-dialog-content.mat-mdc-dialog-content {
      padding-block: 0;
    }

    dl {
      display: grid;
      grid: auto auto / 6rem 1fr;
      grid-auto-flow: column;
      column-gap: var(--kel-space-4);
      margin: 0;
      padding: var(--kel-space-3) 0;

      & + & {
        border-top: 1px solid var(--mat-sys-outline-variant);
      }
    }

    dt {
      font: var(--mat-sys-label-medium);
    }

    dd {
      margin: 0;
      color: var(--mat-sys-on-surface);
    }
  `,
})
export class RestResume {
  readonly #dialogRef = inject(MatDialogRef);

  protected readonly records = inject<{ resumo?: RestBalanceRecord[] }>(MAT_DIALOG_DATA).resumo;
  protected readonly texts = ownTexts({
    pt: {
      title: 'Descanso Compensatório',
      day: 'Data',
      balance: 'Saldo',
      none: 'Não existem registos de Descanso Compensatório',
      close: 'Fechar',
    },
    en: {
      title: 'Compensatory rest',
      day: 'Date',
      balance: 'Balance',
      none: 'There are no records of compensatory rest',
      close: 'Close',
    },
  });

  getBalance(record: RestBalanceRecord): string {
    return balanceText(record);
  }

  dialogClose(): void {
    this.#dialogRef.close();
  }
}
