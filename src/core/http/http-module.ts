import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { setUpOnce } from '../set-up-once';
import { AuthHeaderInterceptor } from './auth-header-interceptor';

export class KelNgHttpModule {
  static forRoot() {
    return setUpOnce('KelNgHttpModule', [
      provideHttpClient(withInterceptors([AuthHeaderInterceptor])),
    ]);
  }
}
