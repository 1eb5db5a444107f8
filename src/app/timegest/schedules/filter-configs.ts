import type { FormControl } from '@angular/forms';
import type { Search } from '@framework/fields/autocomplete/look-up-input';
import type { ConfigAuto, ConfigSelect } from '@framework/fields/field/field-config';
import { autoField } from '@framework/fields/field/field-records';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import type { ScheduleRecord } from '../requests/schedule-swap/schedule-swap-request';
import { scheduleKey, type ScheduleUser } from './schedule-records';
import type { HuxNgSchedulesService } from './schedules-service';

const TYPES = { all: '', shift: 'T', weekly: 'S' };

export const scheduleField = (
  name: string,
  { displaySchedule }: HuxNgSchedulesService,
  getSchedules: Search<ScheduleRecord>,
) =>
  autoField<ScheduleRecord>(name, {
    code: 'CdHor',
    text: 'Desc',
    show: displaySchedule,
    search: (text, _, stored) => getSchedules(stored ?? text),
  });

interface FilteredScreen {
  typeScheduleControl: FormControl<DomainValue | null>;
  scheduleControl: FormControl<unknown>;
  httpServer: string;
  isVisible(key: string): boolean | '';
  labelText(key: string): string;
  getHelpText(key: string): string | false;
  getSchedules: Search<ScheduleRecord>;
  getUsers: Search<ScheduleUser>;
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
    ...scheduleField('schedule', service, (value) => view.getSchedules(value)),
    dependsOn: () => `type ${view.typeScheduleControl.value?.value}`,
  };
  const userConfig: ConfigAuto = {
    ...help('user'),
    ...autoField<ScheduleUser>('user', {
      code: 'Cod',
      text: 'Name',
      show: service.displayUser,
      scope: () => `schedule ${scheduleKey(view.scheduleControl.value)}`,
      search: (text, _, stored) => view.getUsers(stored ?? text),
    }),
    useAvatar: true,
    httpServer: view.httpServer,
    showPictureFunction: (user) => asText(fieldOf(user, 'photoUrl')),
  };
  return { typeScheduleConfig, scheduleConfig, userConfig };
}
