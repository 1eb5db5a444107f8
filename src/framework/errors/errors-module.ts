import { inject, provideAppInitializer } from '@angular/core';
import { ErrorsService } from './errors-service';

export class KelNgUiErrorsModule {
  static forRoot() {
    return provideAppInitializer(() => inject(ErrorsService).registerErrors());
  }
}
