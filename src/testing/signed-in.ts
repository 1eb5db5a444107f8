import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import type { UserRecord } from '@core/auth/auth-user';
import type { ConfigValues } from '@core/config/config-values';
import { settle, setUpClient } from './test-client';

export const ANA = { userId: 101, userCode: '1001', loginName: 'Ana Um', assessorId: 101 };
export const RUI = { userId: 205, userCode: '2005', loginName: 'Rui Dois', assessorId: 205 };

/** Sets up a client in which `user` is signed in, and every route exists. */
export function setUpSignedIn(user: UserRecord = ANA, values: ConfigValues = {}) {
  const client = setUpClient(values, [provideRouter([{ path: '**', children: [] }])]);
  const auth = TestBed.inject(AuthService);
  auth.setAuthOptions({ onLoginUrl: '/fenwa', onLogoutUrl: 'login' });
  void auth.setAuthUser(user);
  return { ...client, auth, router: TestBed.inject(Router) };
}

export const byId = (id: string) => document.getElementById(id) as HTMLInputElement;

export async function click(id: string): Promise<void> {
  byId(id).click();
  await settle();
}

export async function type(id: string, text: string): Promise<void> {
  byId(id).focus();
  byId(id).value = text;
  byId(id).dispatchEvent(new Event('input'));
  await settle();
}
