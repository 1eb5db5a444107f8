import { inject, signal } from '@angular/core';
import { AuthService } from '@core/auth/auth-service';
import { ownTexts } from '@core/config/own-texts';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { injectTellSave, toSaveResult } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import { asText } from '@framework/values/texts';
import type { ViewConfig } from '@framework/view-config/view-config';
import { outcomeOf } from '@shell/workflow/action-outcome';
import { ActionQuestion } from '@shell/workflow/submission/action-question';
import { injectConfirm } from '../../inject-confirm';
import { withPairs } from '../action-text';
import type { TravelAction, TravelRecord } from '../travel-rows';
import { TravelService } from '../travel-service';

export const SUBMITTED_TEXTS = { pt: 'Submetido com sucesso', en: 'Submitted successfully' };

export const routeOf = (travel: TravelRecord) =>
  `${asText(travel.DEPARTURE_LOCAL)} - ${asText(travel.DESTINATION_LOCAL)}`;

/**
 * The changes to a travel that its card sends to the server, each after asking the user. Needs an
 * injection context.
 */
export class TravelChanges {
  readonly #travels = inject(TravelService);
  readonly #auth = inject(AuthService);
  readonly #http = inject(HttpApiService);
  readonly #question = inject(ActionQuestion);
  readonly #dialog = injectDialog();
  readonly #confirm = injectConfirm();
  readonly #tell = injectTellSave();
  readonly #submitted = ownTexts(SUBMITTED_TEXTS);
  readonly #texts = ownTexts({
    pt: {
      close: ['Confirmação de fecho', 'Fechar a Viagem'],
      delete: ['Confirmação de eliminação', 'Eliminar a Viagem'],
      failed: 'Ocorreu um erro a processar o seu pedido',
    },
    en: {
      close: ['Close and send for approval', 'Close the trip'],
      delete: ['Confirm deletion', 'Delete the trip'],
      failed: 'An error occurred while processing your request',
    },
  });

  readonly sending = signal(false);

  /** `refresh` must read the list of travels again. */
  constructor(private readonly refresh: () => void) {}

  close(travel: TravelRecord): Promise<void> {
    const send = () => this.#travels.setTravelClosed(travel.ID);
    return this.#confirmAndSend(this.#texts().close, travel, send);
  }

  delete(travel: TravelRecord): Promise<void> {
    const send = () => this.#travels.delTravel(travel.ID);
    return this.#confirmAndSend(this.#texts().delete, travel, send);
  }

  /** Asks the user to confirm an approval action that the server offers, and runs it. */
  async take({ Action, Label }: TravelAction, viewConfig = {} as ViewConfig): Promise<void> {
    const data = { viewConfig, action: Label, nregistos: 1, noInput: false };
    const comment = await this.#question.ask(data, [Action]);
    if (comment === undefined) return;

    const own = {
      pv_ins_comments: comment,
      pn_login_id: this.#auth.getAuthUser().userId,
    };
    const reply = await this.#send(() => this.#travels.doAction(withPairs(Action, own))).catch(
      // As text, since logging an `Error` would also send an error report.
      (failure: unknown) => console.error('Error <doEventAction>: ', String(failure)),
    );
    // The user has already been informed of the failure.
    if (reply && reply.status <= 0) return;
    const { isDone, text } = outcomeOf(reply?.message[0]);
    if (!isDone) return this.#tell({ status: -1, text: text || this.#texts().failed });
    this.#question.forgetComments([Action]);
    this.#tell({ status: 1, text: text || this.#submitted() });
    this.refresh();
    this.#dialog.closeAll();
  }

  async #confirmAndSend(
    [title, question]: string[],
    travel: TravelRecord,
    send: () => Promise<ApiResponse>,
  ): Promise<void> {
    if (!(await this.#confirm(title, `${question} ${routeOf(travel)}?`))) return;

    const reply = await this.#send(send);
    const result = toSaveResult(reply);
    if (result.status > 0) this.#http.handleSuccessMessage(reply.message[0]);
    else if (result.unconfirmed) this.#tell(result);
    this.refresh();
  }

  async #send(send: () => Promise<ApiResponse>): Promise<ApiResponse> {
    this.sending.set(true);
    try {
      return await send();
    } finally {
      this.sending.set(false);
    }
  }
}
