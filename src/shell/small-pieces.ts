import { injectAuthDialogs } from '@core/auth/auth-dialogs';
import type { Loader } from './environment';

/**
 * Code to load early, because it's needed when the server may no longer deliver it: the sign-in
 * dialog that opens over a changed form when the session ends, and the no-access page.
 */
export function injectSmallPieces(): Loader[] {
  const { fetchLogin } = injectAuthDialogs();
  return [fetchLogin, () => import('@core/auth/sign-in/no-access')];
}
