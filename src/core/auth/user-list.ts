import { inject, signal } from '@angular/core';
import { map, tap, type Observable } from 'rxjs';
import { ConfigService } from '../config/config-service';
import { HttpApiService } from '../http/http-api-service';
import { isRecord } from '../is-record';
import { AuthUser, withPhotoAddress, type AuthUserList, type UserRecord } from './auth-user';

const DEFAULT_ROWS = 15;

/** Searches the users whom the current user may act for. A failed search keeps the old list. */
export function injectUserList(operation: string) {
  const api = inject(HttpApiService);
  const config = inject(ConfigService);
  const users = signal<AuthUserList>([]);

  function set(records: UserRecord[]): void {
    const server = api.getHttpServer();
    users.set(records.map((record) => new AuthUser(withPhotoAddress(record, server))));
  }

  function search(text: string): Observable<AuthUserList> {
    const path = config.restPath(`auth/{client}/{source}/${operation}`);
    const nRecords = config.getConfigValue('usersACLimit') || DEFAULT_ROWS;
    return api.get(path, { search: text, nRecords }, { write: false }).pipe(
      tap(({ status, withoutEnvelope, message: [rows] }) => {
        // The server may send a single user without a list around them.
        if (status > 0 && !withoutEnvelope) set([rows].flat().filter(isRecord));
      }),
      map(() => users()),
    );
  }

  return { get: users.asReadonly(), set, search };
}
