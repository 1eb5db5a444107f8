import type { Observable } from 'rxjs';
import type { FieldMap } from '@framework/view-config/view-config';

export interface Notif {
  /** Its module or title. */
  modulo: string;
  assunto: string;
  criadoData: string;
}

export interface UserNotifs {
  notifs: Notif[];
  alerts: Notif[];
}

/** A source of notifications, for the layout's `notifsService`. Our own portal sets none. */
export interface NotifsService {
  /**
   * Called with "User". That view must have labels for `allBtn`, `locationLabel`, `closeBtn` and
   * `viewBtn`.
   */
  getViewConfig(viewName: string): Promise<{ view: FieldMap }>;
  getUserNotifs(): Observable<UserNotifs>;
  getUserNotifsObservable(): Observable<Notif[]>;
  openNotificationDialog(notification: Notif): void;
  destroyNotifs(): void;
}
