import type { Provider } from '@angular/core';
import { HolidaysService } from './holidays/holidays-service';

/** The services of the request forms: an area that names them has one of each. */
export const TimeRequestsModule: Provider[] = [HolidaysService];
