import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent } from 'rxjs';
import { OWED, OwedSignOut } from './owed-sign-out';
import { SessionStore } from './session-store';

/**
 * Calls `follow` whenever another tab may have signed in or out, or switched the user, with the id
 * of the user who is then signed in, if any. Call this in an injection context.
 */
export function followOtherTabs(follow: (signedInId: string | null | undefined) => void): void {
  const store = inject(SessionStore);
  const signOut = inject(OwedSignOut);

  fromEvent<StorageEvent>(window, 'storage')
    .pipe(takeUntilDestroyed())
    .subscribe(({ key, newValue }) => {
      // Another tab may have signed in, or be changing an expired password. Cancel this tab's
      // sign-out request, if one is under way: it would end the other tab's session. The next
      // comment explains why the value is trimmed.
      if (key === store.keyOf('signOutOwed') && newValue?.trim() !== OWED) signOut.callOff();
      // `BrowserStorage` adds a trailing space for a moment, so that other tabs notice the value. A
      // space alone means that the server has ended the session: see `SessionStore`.
      if (key === store.keyOf('user') && !newValue?.endsWith(' ')) follow(newValue);
    });
  // A page that comes from the back/forward cache has missed the other tabs' changes. And a user
  // who goes back to it from an identity provider's page hasn't signed in there.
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
