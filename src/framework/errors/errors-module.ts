import {
  ErrorHandler,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
} from '@angular/core';
import { ClientErrorHandler } from './client-error-handler';
import { ErrorsService } from './errors-service';

export class KelNgUiErrorsModule {
  static forRoot() {
    return makeEnvironmentProviders([
      { provide: ErrorHandler, useClass: ClientErrorHandler },
      provideAppInitializer(() => inject(ErrorsService).registerErrors()),
    ]);
  }
}
