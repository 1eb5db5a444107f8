import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { firstRowsIn, type ServerRow } from '@core/http/read-reply';
import { keptPerPerson } from '@core/user-session';
import { SpreadsheetService } from '@framework/files/spreadsheet-service';
import {
  RgpdQuestionGroup,
  type ConsentRecord,
  type QuestionGroupRow,
  type QuestionRow,
  type RgpdDownloadParams,
  type RgpdQuestionForm,
  type RgpdQuestionGroupList,
  type UserType,
} from './rgpd-records';

const FAMILY = 'rgpd/{client}/{source}/{lang}/';
const WRITE = { write: true };

/**
 * Consent questions, each user's answers, and their exports. A failed read throws a `ReadFailure`.
 */
@Injectable({ providedIn: 'root' })
export class RgpdService {
  readonly #http = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #auth = inject(AuthService);
  readonly #spreadsheets = inject(SpreadsheetService);
  /**
   * What the administration screen passes to the question form. Cleared for another user or server.
   */
  readonly #handOver = keptPerPerson((): { question?: QuestionRow; title?: string } => ({}));

  getParamConsents(): Promise<QuestionGroupRow[]> {
    return this.#readList('questions');
  }

  /** Creates the question if it has no id, otherwise updates it. */
  submitParamConsent(question: RgpdQuestionForm): Observable<ApiResponse> {
    return this.#http.post(this.#address('questions'), question.getFormData(), WRITE);
  }

  deleteParamConsent(id: QuestionRow['id']): Observable<ApiResponse> {
    const path = `questions/question/${encodeURIComponent(id ?? '')}`;
    return this.#http.delete(this.#address(path), {}, WRITE);
  }

  async getConsents(): Promise<RgpdQuestionGroupList> {
    const rows = await this.#readList<QuestionGroupRow>('consents/list', this.#user());
    return rows.map((row) => new RgpdQuestionGroup(row));
  }

  submitConsent(record: ConsentRecord): Observable<ApiResponse> {
    return this.#http.put(this.#address('consents'), record, WRITE);
  }

  /**
   * Opens the consent session. The screen waits for this before it shows, so it isn't marked as a
   * write: writes have a longer time limit, and warn against sending them twice. Sending this twice
   * does no harm.
   */
  submitLoginConsent(): Observable<ApiResponse> {
    return this.#http.put(this.#address('consents/setConsentSession'), this.#user());
  }

  /** Fails after a refusal too: an empty list would mean that the stored type no longer exists. */
  getTipoUsuarioAC(search = '', id = ''): Observable<UserType[]> {
    return this.#http
      .read(this.#address('userTypes'), { id, search, maxResp: 15 })
      .pipe(map((reply) => firstRowsIn<UserType>(reply)));
  }

  downloadByQuestion(params: RgpdDownloadParams): Promise<ApiResponse> {
    // "undefined" is the user type, which the user can't choose for an export.
    const path = 'consentsByQuestion/undefined';
    return this.#export('rgpd-export-by-question', path, params, 'By_Questions');
  }

  downloadByUser(params: RgpdDownloadParams): Promise<ApiResponse> {
    return this.#export('rgpd-export-by-user', 'consentsByQuestionOrderUser', params, 'By_User');
  }

  /** Pass `{}` for a new question. */
  setSelectedParamConsent(question: QuestionRow | undefined): void {
    this.#handOver().question = question;
  }

  getSelectedParamConsent(): QuestionRow | undefined {
    return this.#handOver().question;
  }

  /** Pass `undefined` if the user is to enter a new consent title. */
  setTitleParamConsen(title: string | undefined): void {
    this.#handOver().title = title;
  }

  getTitleParamConsen(): string | undefined {
    return this.#handOver().title;
  }

  #address(path: string): string {
    return this.#config.restPath(FAMILY + path);
  }

  #user() {
    return { idUser: String(this.#auth.getAuthUser().userId) };
  }

  async #readList<T>(path: string, params?: object): Promise<T[]> {
    const reply = await firstValueFrom(this.#http.read(this.#address(path), params));
    return firstRowsIn(reply, { refusal: 'empty' });
  }

  /** Returns status 0 if the export has failed. The user has then seen an error. */
  async #export(model: string, path: string, params: RgpdDownloadParams, name: string) {
    const base = this.#config.getConfigValue('api') || this.#http.getHttpServer();
    const query = encodeURIComponent(params.getQuery());
    const address = `${base}${FAMILY}questions/${path}/${params.getPath()}${query}`;
    const saved = await this.#spreadsheets.exportModel(model, address, name);
    return { status: saved ? 1 : 0, message: [] };
  }

  // Public API: organisations' own screens use these.

  getValidateConsent(): Promise<ServerRow[]> {
    return this.#readList('consents/validateConsent', this.#user());
  }
}
