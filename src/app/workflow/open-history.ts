import type { Dialogs } from '@core/inject-dialog';
import type { ViewConfig } from '@framework/view-config/view-config';
import {
  HistoricDialogComponent,
  type HistoricDialogData,
} from '@shell/workflow/historic/historic-dialog';

export function openHistory(dialogs: Dialogs, process: number | string, view?: ViewConfig): void {
  const data: HistoricDialogData = {
    mode: 'EDIT',
    modelId: process,
    colaborador: {},
    viewConfig: view,
  };
  dialogs.open(HistoricDialogComponent, { width: '500px', data });
}
