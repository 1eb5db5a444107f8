import {
  ApplicationRef,
  Component,
  createComponent,
  DestroyRef,
  DOCUMENT,
  inject,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { map, of, switchMap, timer } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { DeviceNetwork } from '@device/device-network';

const HIDE_AFTER_MS = 1000;

/** The browser's own dialog: this must be in the first load, and Material's is too heavy for that. */
@Component({
  selector: 'app-offline-notice',
  imports: [KelNgUiPreloader],
  template: `
    <dialog
      #dialog
      role="alertdialog"
      closedby="none"
      aria-labelledby="offline-title"
      aria-describedby="offline-text"
      (keydown.escape)="$event.preventDefault(); $event.stopPropagation()"
    >
      <h2 id="offline-title">{{ texts().title }}</h2>
      <p id="offline-text">{{ texts().text }}</p>
      <kel-ng-ui-preloader />
    </dialog>
  `,
  styleUrl: './offline-notice.scss',
})
class OfflineNotice {
  readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');
  protected readonly texts = ownTexts({
    pt: {
      title: 'Sem ligação!',
      text: 'Não existe ligação à Internet. Assim que a ligação seja estabelecida a aplicação poderá prosseguir.',
    },
    en: {
      title: 'No connection',
      text: 'There is no Internet connection. The application will carry on as soon as it is back.',
    },
  });
}

/**
 * Covers the page while the device is offline, until its caller is destroyed. Call it in an
 * injection context.
 */
export function showNoticeWhileOffline(): void {
  const environmentInjector = inject(ApplicationRef).injector;
  const { body } = inject(DOCUMENT);
  let remove: (() => void) | undefined;

  function show() {
    const notice = createComponent(OfflineNotice, { environmentInjector });
    body.append(notice.location.nativeElement);
    notice.changeDetectorRef.detectChanges();
    const dialog = notice.instance.dialog().nativeElement;
    dialog.showModal();
    return () => {
      // Closing gives the focus back to where the user was.
      dialog.close();
      notice.location.nativeElement.remove();
      notice.destroy();
      remove = undefined;
    };
  }

  inject(DestroyRef).onDestroy(() => remove?.());
  inject(DeviceNetwork)
    .connected.pipe(
      // A new disconnect drops the hide that is still waiting.
      switchMap((connected) =>
        connected ? timer(HIDE_AFTER_MS).pipe(map(() => true)) : of(false),
      ),
      takeUntilDestroyed(),
    )
    .subscribe((connected) => (connected ? remove?.() : (remove ??= show())));
}
