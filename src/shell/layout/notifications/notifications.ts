import { computed, inject, Injectable, signal, type OnDestroy } from '@angular/core';
import { Router } from '@angular/router';
import { from, switchMap, tap, type Subscription } from 'rxjs';
import type { FieldMap } from '@framework/view-config/view-config';
import { injectAppInfo } from '../inject-app-info';
import type { Notif, NotifsService, UserNotifs } from './notifs-service';

const OUT_OF_VIEW = '-64px';
const ALERT_LEAVES_IN = 250;

/** What the bell, the side list and the alert banner of one layout show. */
@Injectable()
export class Notifications implements OnDestroy {
  readonly #router = inject(Router);
  readonly #mainRoute = injectAppInfo().mainRoute;
  #service?: NotifsService;
  #subscription?: Subscription;

  readonly user = signal<UserNotifs | undefined>(undefined);
  readonly userNotifsViewConfig = signal<FieldMap>({});
  /** The top offset of the alert banner. */
  readonly marginTopController = signal(OUT_OF_VIEW);
  readonly count = computed(() => this.user()?.notifs.length ?? 0);
  readonly first = computed(() => this.user()?.notifs.slice(0, 3) ?? []);
  readonly alerts = computed(() => this.user()?.alerts ?? []);

  start(service: NotifsService): void {
    this.#service = service;
    this.#subscription = from(service.getViewConfig('User'))
      .pipe(
        tap(({ view }) => this.userNotifsViewConfig.set(view)),
        switchMap(() => service.getUserNotifs()),
        tap((user) => {
          this.user.set(user);
          if (user.alerts.length) this.marginTopController.set('0');
        }),
        switchMap(() => service.getUserNotifsObservable()),
      )
      .subscribe((notifs) => this.user.update((user) => user && { ...user, notifs: [...notifs] }));
  }

  /** Also removes the notifications that show: the user may have changed. */
  stop(): void {
    this.#subscription?.unsubscribe();
    this.#service?.destroyNotifs();
    this.#service = undefined;
    this.user.set(undefined);
  }

  ngOnDestroy(): void {
    this.stop();
  }

  label(key: string): string {
    return this.userNotifsViewConfig()[key]?.label ?? '';
  }

  open(notification: Notif): void {
    this.#service?.openNotificationDialog(notification);
  }

  closeAlert(): void {
    const [closed] = this.alerts();
    this.marginTopController.set(OUT_OF_VIEW);
    setTimeout(() => {
      const alerts = this.alerts().filter((alert) => alert !== closed);
      this.user.update((user) => user && { ...user, alerts });
      if (alerts.length) this.marginTopController.set('0');
    }, ALERT_LEAVES_IN);
  }

  goToNotifications(): void {
    void this.#router.navigateByUrl(`${this.#mainRoute}/Notificacoes`);
  }
}
