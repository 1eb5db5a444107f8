import type { FormControl } from '@angular/forms';
import type { ConfigAuto, ConfigSelect } from '@framework/fields/field/field-config';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { scheduleCode } from './schedule-records';
import type { HuxNgSchedulesService } from './schedules-service';

const TYPES = { all: '', shift: 'T', weekly: 'S' };

/** A search among the schedules, for a filter or a form. */
export function scheduleSearch(
  { displaySchedule }: HuxNgSchedulesService,
  getValues: ConfigAuto['getValues'],
): ConfigAuto {
  return lookUp(displaySchedule, 'CdHor', 'Desc', getValues);
}

export function lookUp(
  display: (value: unknown) => string,
  valueValidator: string,
  descValidator: string,
  getValues: ConfigAuto['getValues'],
): ConfigAuto {
  const shown = { showFunction: display, showClearBtn: true };
  return { ...shown, valueValidator, descValidator, getValues };
}

/** The screen with the filters: its texts, and what it finds. */
interface FilteredScreen {
  typeScheduleControl: FormControl<DomainValue | null>;
  scheduleControl: FormControl<unknown>;
  httpServer: string;
  isVisible(key: string): boolean | '';
  labelText(key: string): string;
  getHelpText(key: string): string | false;
  getSchedules: NonNullable<ConfigAuto['getValues']>;
  getUsers: NonNullable<ConfigAuto['getValues']>;
}

export function filterConfigs(view: FilteredScreen, service: HuxNgSchedulesService) {
  const help = (key: string) => {
    const helpText = view.getHelpText(key);
    return { helpText, showHelpText: !!helpText };
  };
  const typeScheduleConfig: ConfigSelect = {
    ...help('typeSchedule'),
    listOfValues: Object.entries(TYPES)
      .filter(([key]) => view.isVisible(key))
      .map(([key, value]) => new DomainValue({ value, meaning: view.labelText(key) })),
    showFunction: (type) => asText(fieldOf(type, 'meaning')),
    compareFunction: (one, other) => fieldOf(one, 'value') === fieldOf(other, 'value'),
  };
  const scheduleConfig: ConfigAuto = {
    ...help('schedule'),
    ...scheduleSearch(service, (text) => view.getSchedules(text)),
    dependsOn: () => `type ${view.typeScheduleControl.value?.value}`,
  };
  const userConfig: ConfigAuto = {
    ...help('user'),
    ...lookUp(service.displayUser, 'Cod', 'Name', (text) => view.getUsers(text)),
    dependsOn: () => `schedule ${scheduleCode(view.scheduleControl.value)}`,
    useAvatar: true,
    httpServer: view.httpServer,
    showPictureFunction: (user) => asText(fieldOf(user, 'photoUrl')),
  };
  return { typeScheduleConfig, scheduleConfig, userConfig };
}
