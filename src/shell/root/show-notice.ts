import { ApplicationRef, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { combineLatest, map, of, startWith, switchMap, timer } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { DeviceNetwork } from '@device/device-network';

const HIDE_AFTER_MS = 1000;

/**
 * Covers the page with a notice while the device is offline, or while it isn't known who is signed
 * in. Loads the notice's code right after the first screen, since it can't be loaded once offline.
 * Call this in an injection context.
 */
export function showNoticeWhileWaiting(): void {
  const app = inject(ApplicationRef);
  type Show = ReturnType<typeof import('./offline-notice').prepareNotice>;
  let show: Show | undefined;
  let reason: Parameters<Show>[0];

  async function load(): Promise<void> {
    const { prepareNotice } = await import('./offline-notice');
    show ??= prepareNotice(app.injector);
    show(reason);
  }
  // If the notice's code can't be loaded, the next change of `reason` tries again.
  const tryLoad = () => void load().catch(() => {});
  void app.whenStable().then(tryLoad);

  inject(DestroyRef).onDestroy(() => show?.());
  const offline = inject(DeviceNetwork).connected.pipe(
    // If the device goes offline again within this time, the notice stays.
    switchMap((connected) =>
      connected ? timer(HIDE_AFTER_MS).pipe(map(() => undefined)) : of('offline' as const),
    ),
    startWith(undefined),
  );
  combineLatest([inject(AuthService).unsettled, offline])
    .pipe(takeUntilDestroyed())
    .subscribe((reasons) => {
      reason = reasons.find(Boolean);
      if (show) show(reason);
      else if (reason) tryLoad();
    });
}
