import {
  ApplicationRef,
  Component,
  createComponent,
  DestroyRef,
  DOCUMENT,
  inject,
  signal,
  viewChild,
  type ComponentRef,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButton } from '@angular/material/button';
import { MatProgressSpinner } from '@angular/material/progress-spinner';
import { combineLatest, map, of, startWith, switchMap, timer } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ownTexts } from '@core/config/own-texts';
import { DeviceNetwork } from '@device/device-network';
import { DeviceSplash } from '@device/device-splash';

const HIDE_AFTER_MS = 1000;

/** The browser's own dialog: this must be in the first load, and Material's is too heavy for that. */
@Component({
  selector: 'app-offline-notice',
  imports: [MatButton, MatProgressSpinner],
  template: `
    <dialog
      #dialog
      autofocus
      role="alertdialog"
      closedby="none"
      aria-labelledby="offline-title"
      aria-describedby="offline-text"
      (keydown.escape)="$event.preventDefault(); $event.stopPropagation()"
    >
      <h2 id="offline-title">{{ texts()[reason()].title }}</h2>
      <p id="offline-text">{{ texts()[reason()].text }}</p>
      <mat-progress-spinner mode="indeterminate" diameter="35" aria-labelledby="offline-title" />
      @if (reason() === 'silent') {
        <footer>
          <button matButton (click)="auth.logout().subscribe()">{{ texts().signOut }}</button>
          <button matButton="filled" (click)="auth.tryAgain()">{{ texts().tryAgain }}</button>
        </footer>
      }
    </dialog>
  `,
  styleUrl: './offline-notice.scss',
})
class OfflineNotice {
  protected readonly auth = inject(AuthService);
  readonly reason = signal<'offline' | 'silent' | 'switching'>('offline');
  readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');
  protected readonly texts = ownTexts({
    pt: {
      offline: {
        title: 'Sem ligação!',
        text: 'Não existe ligação à Internet. Assim que a ligação seja estabelecida a aplicação poderá prosseguir.',
      },
      silent: {
        title: 'O servidor não responde',
        text: 'Continua com a sessão iniciada. A aplicação prossegue assim que houver resposta.',
      },
      switching: { title: 'A mudar de utilizador', text: '' },
      tryAgain: 'Tentar de novo',
      signOut: 'Terminar sessão',
    },
    en: {
      offline: {
        title: 'No connection',
        text: 'There is no Internet connection. The application will carry on as soon as it is back.',
      },
      silent: {
        title: 'The server does not answer',
        text: 'You are still signed in. The application will carry on as soon as there is an answer.',
      },
      switching: { title: 'Switching user', text: '' },
      tryAgain: 'Try again',
      signOut: 'Sign out',
    },
  });
}

/**
 * Covers the page while the device is offline, or while only the server can say who is signed in,
 * until its caller is destroyed. Call it in an injection context.
 */
export function showNoticeWhileWaiting(): void {
  const environmentInjector = inject(ApplicationRef).injector;
  const { body } = inject(DOCUMENT);
  const splash = inject(DeviceSplash);
  let notice: ComponentRef<OfflineNotice> | undefined;

  function show(reason: ReturnType<OfflineNotice['reason']>) {
    const isNew = !notice;
    notice ??= createComponent(OfflineNotice, { environmentInjector });
    notice.instance.reason.set(reason);
    notice.changeDetectorRef.detectChanges();
    if (!isNew) return;
    body.append(notice.location.nativeElement);
    notice.instance.dialog().nativeElement.showModal();
    splash.hide();
  }
  function remove() {
    // Closing gives the focus back to where the user was.
    notice?.instance.dialog().nativeElement.close();
    notice?.location.nativeElement.remove();
    notice?.destroy();
    notice = undefined;
  }

  inject(DestroyRef).onDestroy(remove);
  const offline = inject(DeviceNetwork).connected.pipe(
    // A new disconnect drops the hide that is still waiting.
    switchMap((connected) =>
      connected ? timer(HIDE_AFTER_MS).pipe(map(() => undefined)) : of('offline' as const),
    ),
    startWith(undefined),
  );
  combineLatest([inject(AuthService).unsettled, offline])
    .pipe(takeUntilDestroyed())
    .subscribe((reasons) => {
      const reason = reasons.find(Boolean);
      if (reason) show(reason);
      else remove();
    });
}
