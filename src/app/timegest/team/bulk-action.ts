import { inject } from '@angular/core';
import type { Dayjs } from 'dayjs';
import { firstValueFrom } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { isRefusal } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { listed, PARTLY_DONE, portionsOf } from '@core/http/portions';
import { injectTellSave, toSaveResult } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import { ConfirmDialogComponent } from '@framework/screens/dialogs/confirm-dialog';
import type { ConfirmDialogData, DialogResult } from '@framework/screens/dialogs/dialog-data';
import type { BulkEventAction } from './consult-records';
import { HuxNgEventsService } from './consult-service';

const DIALOG_ID = 'doActionEvent';

/**
 * A manager's action on all rows: `confirm` asks the user, and `send` runs the action. Call this
 * function in an injection context.
 */
export function injectBulkAction() {
  const dialog = injectDialog();
  const service = inject(HuxNgEventsService);
  const http = inject(HttpApiService);
  const tell = injectTellSave();
  const partlyDone = ownTexts(PARTLY_DONE);
  const refusedFor = ownTexts({
    pt: (count: number, all: number, why: string) => `Para ${count} de ${all} pessoas: ${why}`,
    en: (count, all, why) => `For ${count} of ${all} people: ${why}`,
  });

  return {
    async confirm({ label }: BulkEventAction, view: { labelText(key: string): string }) {
      if (dialog.isOpen(DIALOG_ID)) return false;
      const data: ConfirmDialogData = {
        title: view.labelText('actionTitle'),
        message: view.labelText('actionMessage').replace('##NAME##', () => label),
      };
      const question = dialog.open<unknown, DialogResult>(ConfirmDialogComponent, {
        id: DIALOG_ID,
        data,
      });
      return (await firstValueFrom(question.afterClosed()))?.status === 1;
    },

    /** Informs the user about the outcome, so the caller needn't. */
    async send({ action }: BulkEventAction, employees: string[], [first, last]: Dayjs[]) {
      const all = employees.length;
      const answers: string[] = [];
      const refused = new Map<string, number>();
      let done = 0;
      for (const portion of portionsOf(employees, listed('parr_cad_nre'), action)) {
        const reply = await service.setEventAction(first, last, portion, action);
        const result = toSaveResult(reply);
        // Continue after a refusal: the server also refuses if there is nothing to do for these
        // employees, and there may be something for the next ones.
        if (isRefusal(reply)) {
          refused.set(result.text, (refused.get(result.text) ?? 0) + portion.length);
          continue;
        }
        if (result.status <= 0) {
          const text = done ? `${result.text}\n${partlyDone()(done, all)}` : result.text;
          if (reply.status > 0 || (done && !reply.outdated)) tell({ ...result, text });
          return;
        }
        done += portion.length;
        // A message with a number is about the employees of one request. So show it even if another
        // request had the same message.
        if (/\d/.test(result.text) || !answers.includes(result.text)) answers.push(result.text);
      }
      if (done === all) return http.handleSuccessMessage(answers);
      const others = [...refused].map(([why, count]) => refusedFor()(count, all, why));
      if (done) tell({ status: 0, text: [...answers, ...others].join('\n') });
    },
  };
}
