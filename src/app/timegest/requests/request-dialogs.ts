import type { ComponentType } from '@angular/cdk/portal';
import { inject, type TemplateRef } from '@angular/core';
import type { MatDialogConfig } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { injectDialog } from '@core/inject-dialog';
import type { CalendarSelection } from '@framework/calendar/state/calendar-selection';
import { StepperDialog } from '@framework/fields/stepper/stepper-form-dialog';
import { EditFormDialogComponent } from '@framework/screens/dialogs/edit-form-dialog';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { RequestDialogData } from './frame/request-form';
import type { HolidaySwapForm } from './holidays/holiday-requests';

export const CALENDAR_VIEW = 'FenwaGestaoTempo_calendario';

type Template = TemplateRef<unknown>;

/**
 * Opens the templates of `request-templates` in dialogs. Each method returns the saved request, or
 * `undefined` or "" if the dialog was closed without a save. Call it in an injection context.
 */
export function injectRequestDialogs() {
  const dialog = injectDialog();
  const config = inject(ConfigService);
  const open = (host: ComponentType<unknown>, settings: MatDialogConfig): Promise<unknown> =>
    firstValueFrom(dialog.open(host, settings).afterClosed(), { defaultValue: undefined });

  return {
    request(template: Template, days: CalendarSelection, viewConfig?: ViewConfig) {
      const viewName = CALENDAR_VIEW;
      const data: RequestDialogData = { days, mode: 'ADD', viewConfig, viewName, template };
      return open(days.length > 1 ? StepperDialog : EditFormDialogComponent, {
        autoFocus: false,
        maxWidth: '90vw',
        width: config.isAppMobile() ? '90vw' : undefined,
        data,
      });
    },

    /** `card` is a row with the values of the absence, and `id` the id of its record. */
    justify(template: Template, card: object, id: string | number, viewConfig?: ViewConfig) {
      const viewName = CALENDAR_VIEW;
      const data: RequestDialogData = { card, id, mode: 'EDIT', viewConfig, viewName, template };
      return open(StepperDialog, { data });
    },

    swapHolidays(template: Template, content: HolidaySwapForm) {
      const data = { mode: 'add', content, id: '', template };
      return open(GenericFormDialogComponent, { width: '600px', data });
    },
  };
}
