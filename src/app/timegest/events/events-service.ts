import { inject, Injectable } from '@angular/core';
import { ReadFailure } from '@core/http/read-failure';
import type { TimeEventTypeFilter } from '@framework/calendar/calendar';
import { KelNgParametersService } from '@framework/lookups/domains/parameters-service';
import type { ViewConfig } from '@framework/view-config/view-config';
import { cutEventCodes, EVENTS_PARAMETER, filterOf } from './event-codes';
import { TimeReaders } from './time-readers';

/** One employee's time data, and what happens when one of their events is opened. */
@Injectable()
export class TimegestEventsService extends TimeReaders {
  readonly #parameters = inject(KelNgParametersService);

  /** Reads which kinds of event the organisation has. `getEventos` asks for those from then on. */
  async getEnabledEvents(): Promise<string> {
    const value = await this.#parameters.readParameter(EVENTS_PARAMETER);
    if (value === undefined) throw new ReadFailure(`${EVENTS_PARAMETER} could not be read`);
    return (this.enabledEvents = value);
  }

  async getEventTypes(viewConfig?: ViewConfig): Promise<TimeEventTypeFilter[]> {
    const labelOf = (key: string) => viewConfig?.view[key]?.label ?? '';
    return cutEventCodes(await this.getEnabledEvents()).map((code) => filterOf(code, labelOf));
  }
}
