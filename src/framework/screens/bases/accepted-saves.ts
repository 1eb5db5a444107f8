import { InjectionToken } from '@angular/core';
import { Subject } from 'rxjs';

/** Emits when the server has accepted an edit form's save, for whoever keeps what that may have changed. */
export const ACCEPTED_SAVES = new InjectionToken('ACCEPTED_SAVES', {
  factory: () => new Subject<void>(),
});
