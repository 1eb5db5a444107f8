import { injectAuthDialogs } from '@core/auth/auth-dialogs';
import type { Loader } from './environment';

/**
 * The small parts that a bad moment needs, when nothing may come any more: the sign-in above a
 * changed form, and the page for a right that has gone. The question before leaving is in each form.
 */
export function injectSmallPieces(): Loader[] {
  const { fetchLogin } = injectAuthDialogs();
  return [fetchLogin, () => import('@core/auth/sign-in/no-access')];
}
