import {
  Component,
  computed,
  createComponent,
  DOCUMENT,
  inject,
  signal,
  viewChild,
  type ComponentRef,
  type ElementRef,
  type EnvironmentInjector,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatProgressSpinner } from '@angular/material/progress-spinner';
import { AuthService } from '@core/auth/auth-service';
import type { Unsettled } from '@core/auth/session-check';
import { ownTexts } from '@core/config/own-texts';
import { DeviceSplash } from '@device/device-splash';

type Reason = 'offline' | Unsettled;

/**
 * The notice that covers the page. It uses the browser's own `<dialog>`, since it loads early, and
 * Material's dialog would add too much code.
 */
@Component({
  selector: 'app-offline-notice',
  imports: [MatButton, MatProgressSpinner],
  template: `
    <dialog
      #dialog
      role="alertdialog"
      closedby="none"
      aria-labelledby="offline-title"
      aria-describedby="offline-text"
      (keydown.escape)="$event.preventDefault(); $event.stopPropagation()"
    >
      <h2 id="offline-title">{{ words().title }}</h2>
      <p id="offline-text">{{ words().text }}</p>
      <mat-progress-spinner
        mode="indeterminate"
        diameter="35"
        aria-labelledby="offline-title"
        [attr.tabindex]="null"
      />
      @if (words().mayLeave) {
        <footer>
          <button matButton (click)="auth.logout().subscribe()">{{ texts().signOut }}</button>
          <button matButton="filled" autofocus (click)="auth.checkSessionAgain()">
            {{ texts().tryAgain }}
          </button>
        </footer>
      }
    </dialog>
  `,
  styleUrl: './offline-notice.scss',
})
class OfflineNotice {
  protected readonly auth = inject(AuthService);
  readonly reason = signal<Reason>('offline');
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
        mayLeave: true,
      },
      switching: { title: 'A mudar de utilizador', text: '' },
      waiting: 'Aguarde, por favor',
      tryAgain: 'Tentar de novo',
      signOut: 'Terminar sessão',
    },
    en: {
      offline: {
        title: 'No connection',
        text: 'There is no Internet connection. The application will carry on as soon as it is back.',
      },
      silent: {
        title: "The server isn't responding",
        text: 'You are still signed in. The application will continue as soon as the server responds.',
        mayLeave: true,
      },
      switching: { title: 'Switching user', text: '' },
      waiting: 'Please wait',
      tryAgain: 'Try again',
      signOut: 'Sign out',
    },
  });
  protected readonly words = computed((): { title: string; text: string; mayLeave?: boolean } => {
    const reason = this.reason();
    if (typeof reason === 'string') return this.texts()[reason];
    return { title: this.texts().waiting, text: reason.said, mayLeave: true };
  });
}

/**
 * Returns a function that shows the notice for the given reason. Without a reason, it removes the
 * notice.
 */
export function prepareNotice(environmentInjector: EnvironmentInjector) {
  let notice: ComponentRef<OfflineNotice> | undefined;

  function open(): ComponentRef<OfflineNotice> {
    const opened = createComponent(OfflineNotice, { environmentInjector });
    environmentInjector.get(DOCUMENT).body.append(opened.location.nativeElement);
    return opened;
  }
  return (reason?: Reason) => {
    const dialog = () => notice?.instance.dialog().nativeElement;
    if (!reason) {
      // Closing gives the focus back to where the user was.
      dialog()?.close();
      notice?.location.nativeElement.remove();
      notice?.destroy();
      notice = undefined;
      return;
    }
    notice ??= open();
    notice.instance.reason.set(reason);
    notice.changeDetectorRef.detectChanges();
    if (dialog()?.open) return;
    dialog()?.showModal();
    environmentInjector.get(DeviceSplash).hide();
  };
}
