import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { ConfigService } from '@core/config/config-service';
import { DeviceAnalytics } from '@device/device-analytics';

/**
 * In the phone app, logs each opened screen of an area, such as "Colaborador/Pessoal", and requests
 * a token for push messages. Ends when the caller is destroyed. Call this in an injection context.
 */
export function logPageViews(): void {
  const analytics = inject(DeviceAnalytics);
  const config = inject(ConfigService);

  analytics.requestMessagingToken();
  inject(Router)
    .events.pipe(takeUntilDestroyed())
    .subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      const [, , area, screen] = event.urlAfterRedirects.split('/');
      if (screen === undefined) return;
      const { env, client } = config.getConfig();
      analytics.logEvent('page_view', {
        app: env?.appName,
        modulo: area,
        interface: screen,
        cliente: client,
      });
    });
}
