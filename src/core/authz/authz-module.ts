import { setUpOnce } from '../set-up-once';

export class KelNgAuthzModule {
  /** Doesn't provide `AuthzService`: `providedIn: 'root'` keeps that out of the first load. */
  static forRoot() {
    return setUpOnce('KelNgAuthzModule');
  }
}
