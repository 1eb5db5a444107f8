import { setUpOnce } from '../set-up-once';

export class KelNgAuthzModule {
  /** `AuthzService` provides itself at the root, and stays out of the first load that way. */
  static forRoot() {
    return setUpOnce('KelNgAuthzModule');
  }
}
