import type { EnvironmentProviders, Provider } from '@angular/core';
import { setUpOnce } from '@core/set-up-once';
import { KelNgCalendarService } from './calendar-service';
import { KelNgCalendarEventService } from './state/event-store';

/** A calendar's services. The root doesn't provide them: each area with a calendar has its own. */
export const CALENDAR_PROVIDERS: Provider[] = [KelNgCalendarEventService, KelNgCalendarService];

export class KelNgCalendarModule {
  /** For the `providers` of an area's route. Routes below that one must not call it again. */
  static forRoot(): EnvironmentProviders {
    return setUpOnce('KelNgCalendarModule', CALENDAR_PROVIDERS);
  }
}
