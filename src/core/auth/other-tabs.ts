import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent } from 'rxjs';
import { OWED, OwedSignOut } from './owed-sign-out';
import { SessionStore } from './session-store';

/**
 * `follow` hears who is signed in on the other tabs, if anyone, whenever that changes there. Call it in
 * an injection context.
 */
export function followOtherTabs(follow: (signedInId: string | null | undefined) => void): void {
  const store = inject(SessionStore);
  const signOut = inject(OwedSignOut);

  fromEvent<StorageEvent>(window, 'storage')
    .pipe(takeUntilDestroyed())
    .subscribe(({ key, newValue }) => {
      // Somebody has signed in on another tab, or is about to, so the sign-out must not end their
      // session. A blank at the end of a value means nothing: see below.
      if (key === store.keyOf('signOutOwed') && newValue?.trim() !== OWED) signOut.callOff();
      // A blank at the end is there only for a moment, to make a change: see `BrowserStorage`.
      if (key === store.keyOf('user') && !newValue?.endsWith(' ')) follow(newValue);
    });
  // A page in the back/forward cache hears nothing of the other tabs. Who goes back to it from a
  // provider's page has not signed in there.
  fromEvent<PageTransitionEvent>(window, 'pageshow')
    .pipe(
      filter(({ persisted }) => persisted),
      takeUntilDestroyed(),
    )
    .subscribe(() => {
      void store.takeReturn();
      void store.get('user').then(follow);
    });
}
