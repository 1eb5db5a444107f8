import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';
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
      // Somebody has signed in there, or is about to. Of the blank see below.
      if (key === store.keyOf('signOutOwed') && newValue?.trim() !== OWED) signOut.callOff();
      // The blank only makes a change of what was stored already: see `BrowserStorage`.
      if (key === store.keyOf('user') && !newValue?.endsWith(' ')) follow(newValue);
    });
  // A page in the back/forward cache hears nothing of the other tabs.
  fromEvent<PageTransitionEvent>(window, 'pageshow')
    .pipe(takeUntilDestroyed())
    .subscribe(({ persisted }) => persisted && store.get('user').then(follow));
}
