import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatDialogContent, MatDialogTitle, type MatDialogRef } from '@angular/material/dialog';
import { map, of, switchMap, timer } from 'rxjs';
import { injectDialog } from '../../core/inject-dialog';
import { KelNgUiPreloader } from '../../core/preloader/kel-ng-ui-preloader';
import { DeviceNetwork } from '../../device/device-network';

const HIDE_AFTER_MS = 1000;

// Part of the first load: without a network it could not be fetched.
@Component({
  selector: 'app-offline-notice',
  imports: [KelNgUiPreloader, MatDialogContent, MatDialogTitle],
  template: `
    <h2 mat-dialog-title>Sem ligação!</h2>
    <mat-dialog-content>
      <p id="offline-text">
        Não existe ligação à Internet. Assim que a ligação seja estabelecida a aplicação poderá
        prosseguir.
      </p>
      <kel-ng-ui-preloader />
    </mat-dialog-content>
  `,
  styles: ':host { --kel-preloader-height: 80px; } p { margin-top: 0; }',
  host: { lang: 'pt' },
})
class OfflineNotice {}

/** Covers the page while the device is offline, until its caller is destroyed. Call it in a constructor. */
export function showNoticeWhileOffline(): void {
  const dialogs = injectDialog();
  let notice: MatDialogRef<OfflineNotice> | undefined;

  inject(DeviceNetwork)
    .connected.pipe(
      // A new disconnect drops the hide that is still waiting.
      switchMap((connected) =>
        connected ? timer(HIDE_AFTER_MS).pipe(map(() => true)) : of(false),
      ),
      takeUntilDestroyed(),
    )
    .subscribe((connected) => {
      if (connected) {
        notice?.close();
        notice = undefined;
      } else {
        notice ??= dialogs.open(OfflineNotice, {
          role: 'alertdialog',
          ariaDescribedBy: 'offline-text',
          width: '400px',
          disableClose: true,
          closeOnNavigation: false,
        });
      }
    });
}
