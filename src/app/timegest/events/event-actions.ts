import type { ComponentType } from '@angular/cdk/portal';
import { inject, signal } from '@angular/core';
import { MatDialog, MatDialogState, type MatDialogConfig } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ownTexts } from '@core/config/own-texts';
import { ReadFailure } from '@core/http/read-failure';
import { nothingIfUnread } from '@core/http/read-reply';
import { injectTellSave } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { ISO_MASK } from '@framework/values/date-formats';
import { asText } from '@framework/values/texts';
import { ActionQuestion } from '@shell/workflow/submission/action-question';
import type { SubmissionResult } from '@shell/workflow/submission/submission-dialog';
import type { MarkingsEditData } from '../markings/markings-edit-dialog';
import { AbsenceRequestItem } from '../requests/absences/absence-request';
import { HolidaySwapForm } from '../requests/holidays/holiday-requests';
import { injectRequestDialogs } from '../requests/request-dialogs';
import { requestOf } from './action-request';
import type { EventAction, EventHost, OpenedEvent } from './event-host';
import { outcomeOf } from '@shell/workflow/action-outcome';
import { openHistory } from '@shell/workflow/historic/open-history';

/** Runs the action that the user chose in an event's details. Create it in an injection context. */
export class EventActions {
  readonly #auth = inject(AuthService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #openDialogs = inject(MatDialog);
  readonly #dialogs = injectDialog();
  readonly #question = inject(ActionQuestion);
  readonly #requests = injectRequestDialogs();
  readonly #tell = injectTellSave();
  readonly #texts = ownTexts({
    pt: { done: 'Submetido com sucesso', failed: 'Ocorreu um erro a processar o seu pedido' },
    en: {
      done: 'Submitted successfully',
      failed: 'An error occurred while processing your request',
    },
  });
  /** The keys of the events that wait for the server's reply. */
  readonly #waiting = signal<unknown[]>([]);

  constructor(private readonly host: EventHost) {}

  isWaiting({ key }: OpenedEvent): boolean {
    return this.#waiting().includes(key);
  }

  async run(event: OpenedEvent, action: EventAction): Promise<void> {
    if (this.isWaiting(event)) return;
    // If the user closes the details before the reply arrives, no other dialog may open or close.
    const detail = this.#openDialogs.openDialogs.at(-1);
    const isShown = () => !detail || detail.getState() === MatDialogState.OPEN;
    this.#finish(await this.#resultOf(event, action, isShown), isShown());
  }

  #finish(result: unknown, isShown: boolean): void {
    if (result && isShown) this.host.close(result);
  }

  #resultOf(event: OpenedEvent, action: EventAction, isShown: () => boolean): unknown {
    const { date, endDate, thisDayDate, businessData = {} } = event;
    switch (/(DOC|JUST|REPLACE|HISTORIC|EDIT_MARS|SHOW_QUAL)$/.exec(action.id)?.[0]) {
      case 'DOC':
        return undefined;
      case 'JUST':
        return businessData['canBeJustified'] !== 'N' && this.#justify(event);
      case 'REPLACE': {
        const replaceDays = (businessData['replaceDate'] ?? '') as string[] | string;
        const days = { dataIniHol: date, dataFimHol: endDate, dataSelect: thisDayDate };
        return this.#openSwap(new HolidaySwapForm({ ...days, replaceDays }));
      }
      case 'HISTORIC':
        return openHistory(this.#dialogs, businessData['wfm_ins_mdl_id'], this.host.viewConfig());
      case 'EDIT_MARS':
        return this.#correctMarkings(event, isShown);
      case 'SHOW_QUAL':
        return this.#showQualification(event, isShown);
      default:
        return this.#submit(event, action);
    }
  }

  #justify({ date, endDate, startHourF, endHourF, businessData = {} }: OpenedEvent) {
    const card = new AbsenceRequestItem({
      dataInicio: date,
      dataFim: endDate,
      horaInicio: asText(startHourF),
      horaFim: asText(endHourF),
      codigoAusenciaId: asText(businessData['codigo']),
      tipoAusenciaId: asText(businessData['tipo']),
    });
    const template = this.host.templates().requests().addAbsence();
    const id = asText(businessData['id']);
    return this.#openForm(() => this.#requests.justify(template, card, id, this.host.viewConfig()));
  }

  #openSwap(form: HolidaySwapForm) {
    const template = this.host.templates().requests().changeHolidayForm();
    return this.#openForm(() => this.#requests.swapHolidays(template, form));
  }

  /** Opens nothing after a failed read, since the day would seem to have no markings. */
  async #correctMarkings(event: OpenedEvent, isShown: () => boolean) {
    const day = event.thisDayDate ?? event.date;
    const employee = this.host.employee();
    const [markings, { MarkingsEditDialog }] = await this.#waitFor(
      event,
      Promise.all([
        this.host.readers.getMarks(employee, day).catch(nothingIfUnread),
        import('../markings/markings-edit-dialog'),
      ]),
    );
    if (!markings || !isShown()) return undefined;
    const data: MarkingsEditData = { mode: 'EDIT', markings, date: day.format(ISO_MASK) };
    return this.#openForm(() => this.#open(MarkingsEditDialog, { data }), employee);
  }

  async #showQualification(event: OpenedEvent, isShown: () => boolean) {
    const diaQualificacao = event.thisDayDate ?? event.date;
    const employee = this.host.employee();
    const read = this.host.readers.getDayResume(Number(employee) || employee, diaQualificacao);
    const content = await this.#waitFor(event, read.catch(nothingIfUnread));
    if (!content || !isShown()) return undefined;
    const template = this.host.templates().showQualificacao();
    const data = { mode: 'add', content, id: '', template, diaQualificacao };
    return this.#open(GenericFormDialogComponent, { width: '600px', data });
  }

  async #submit(event: OpenedEvent, action: EventAction): Promise<SubmissionResult | undefined> {
    const data = {
      viewConfig: this.host.viewConfig()!,
      action: action.label,
      nregistos: 1,
      noInput: /(DEL|SALE)$/.test(action.id),
    };
    const about = [`${event.key}/${event.date.format(ISO_MASK)}/${action.id}`];
    const comment = await this.#question.ask(data, about);
    if (comment === undefined) return undefined;
    const request = requestOf(action, comment, this.#auth.getAuthUser().userId);
    if (!(await this.#waitFor(event, this.#send(request)))) return undefined;
    this.#question.forgetComments(about);
    return { status: 1, observacoes: comment };
  }

  async #send(request: string): Promise<boolean> {
    const { done, failed } = this.#texts();
    try {
      const { isDone, text } = outcomeOf(await this.host.readers.doAction(request));
      this.#tell({ status: isDone ? 1 : -1, text: text || (isDone ? done : failed) });
      return isDone;
    } catch (failure) {
      if (!(failure instanceof ReadFailure)) throw failure;
      console.error(`Error <doEventAction>: ${failure.message}`);
      if (failure.reply && failure.reply.status > 0) this.#tell({ status: -1, text: failed });
      return false;
    }
  }

  #waitFor<T>({ key }: OpenedEvent, answer: Promise<T>): Promise<T> {
    this.#waiting.update((keys) => [...keys, key]);
    return answer.finally(() => this.#waiting.update((keys) => keys.filter((one) => one !== key)));
  }

  /** Opens a form for the employee whose events are shown, whichever employee is selected. */
  #openForm<R>(open: () => Promise<R>, employee = this.host.employee()): Promise<R> {
    const name = this.host.nameOf?.(employee);
    return this.#colleagues.openFor({ employee, name: name ? `${employee} - ${name}` : '' }, open);
  }

  #open<R>(dialog: ComponentType<unknown>, config: MatDialogConfig): Promise<R | undefined> {
    const closed = this.#dialogs.open<unknown, R>(dialog, config).afterClosed();
    return firstValueFrom(closed, { defaultValue: undefined });
  }

  // Public API: organisations' own screens use these.

  async swapHolidays(form: HolidaySwapForm): Promise<void> {
    this.#finish(await this.#openSwap(form), true);
  }
}
