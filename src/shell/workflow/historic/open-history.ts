import type { Dialogs } from '@core/inject-dialog';
import { asText } from '@framework/values/texts';
import type { ViewConfig } from '@framework/view-config/view-config';
import { HistoricDialogComponent, type HistoricDialogData } from './historic-dialog';

export function openHistory(dialogs: Dialogs, process: unknown, viewConfig?: ViewConfig): void {
  const modelId = asText(process);
  const data: HistoricDialogData = { mode: 'EDIT', modelId, colaborador: {}, viewConfig };
  dialogs.open(HistoricDialogComponent, { width: '500px', data });
}
