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

/** A host's source of notifications. The client itself brings none. */
export interface NotifsService {
  /** "User" has the keys `allBtn`, `locationLabel`, `closeBtn` and `viewBtn`. */
  getViewConfig(viewName: string): Promise<{ view: FieldMap }>;
  getUserNotifs(): Observable<UserNotifs>;
  getUserNotifsObservable(): Observable<Notif[]>;
  openNotificationDialog(notification: Notif): void;
  destroyNotifs(): void;
}
