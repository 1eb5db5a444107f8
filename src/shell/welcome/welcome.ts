import { Location } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButton } from '@angular/material/button';
import { MatIcon, MatIconRegistry } from '@angular/material/icon';
import { DomSanitizer } from '@angular/platform-browser';
import { Router, RouterLink } from '@angular/router';
import { repeat, switchMap, timer } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';

const FIRST_PAUSE_MS = 5000;
const LONGEST_PAUSE_MS = 60_000;

/**
 * The first screen of a newly installed phone app. A browser shows it while the server can't be
 * used.
 */
@Component({
  selector: 'app-welcome',
  imports: [MatButton, MatIcon, RouterLink],
  templateUrl: './welcome.html',
  styleUrl: './welcome.scss',
})
export class AppWelcome {
  protected readonly config = inject(ConfigService);
  protected readonly attempt = signal<'none' | 'running' | 'failed'>('none');
  protected readonly texts = ownTexts({
    pt: {
      welcome: 'Boas-vindas ao',
      howTo:
        'Para começar, indique o servidor da sua organização. Os Recursos Humanos dão-lhe o endereço ou um código QR.',
      start: 'Indicar o servidor',
      unusable: 'Servidor indisponível',
      whatToDo:
        'De momento não é possível usar o servidor da sua organização. Tente de novo e, se continuar assim, avise os Recursos Humanos.',
      retry: 'Tentar de novo',
      running: 'A contactar o servidor…',
      failed: 'O servidor continua indisponível.',
    },
    en: {
      welcome: 'Welcome to',
      howTo:
        "To begin, enter the address of your organisation's server. Human Resources can give you the address or a QR code.",
      start: 'Enter the server address',
      unusable: 'Server unavailable',
      whatToDo:
        "Your organisation's server isn't available right now. Try again, and tell Human Resources if this continues.",
      retry: 'Try again',
      running: 'Contacting the server…',
      failed: 'The server is still unavailable.',
    },
  });

  constructor() {
    inject(MatIconRegistry).addSvgIcon(
      'welcome-qr-code',
      inject(DomSanitizer).bypassSecurityTrustResourceUrl('assets/svg/welcome-qr-code.svg'),
    );
    const router = inject(Router);
    const location = inject(Location);
    this.config
      .configRecovered()
      .pipe(takeUntilDestroyed())
      .subscribe(() => router.navigateByUrl(location.path() || 'login', { replaceUrl: true }));
    if (this.config.isAppMobile()) return;
    // Tries again less and less often, since the server may be away for long.
    const pause = (count: number) => timer(Math.min(FIRST_PAUSE_MS * 2 ** count, LONGEST_PAUSE_MS));
    pause(0)
      .pipe(
        switchMap(() => this.config.ensureLoaded()),
        repeat({ delay: pause }),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  protected async retry(): Promise<void> {
    this.attempt.set('running');
    if (!(await this.config.ensureLoaded())) this.attempt.set('failed');
  }
}
