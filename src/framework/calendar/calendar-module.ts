import type { EnvironmentProviders, Provider } from '@angular/core';
import { setUpOnce } from '@core/set-up-once';
import { KelNgCalendarService } from './calendar-service';
import { KelNgCalendarEventService } from './state/event-store';

/** A calendar's state and events. Each area that names them has its own; the root has none. */
export const CALENDAR_PROVIDERS: Provider[] = [KelNgCalendarEventService, KelNgCalendarService];

export class KelNgCalendarModule {
  /** For the `providers` of an area's route. A route below it may not ask again. */
  static forRoot(): EnvironmentProviders {
    return setUpOnce('KelNgCalendarModule', CALENDAR_PROVIDERS);
  }
}
