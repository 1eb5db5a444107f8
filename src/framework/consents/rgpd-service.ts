import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { firstRowsIn, type ServerRow } from '@core/http/read-reply';
import { keptPerPerson } from '@core/visit';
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

/** Consent questions, each user's answers, and their exports. A failed read throws a `ReadFailure`. */
@Injectable({ providedIn: 'root' })
export class RgpdService {
  readonly #http = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #auth = inject(AuthService);
  readonly #spreadsheets = inject(SpreadsheetService);
  /** What the administration screen hands to the question form. It ends with person or server. */
  readonly #handOver = keptPerPerson((): { question?: QuestionRow; title?: string } => ({}));

  getParamConsents(): Promise<QuestionGroupRow[]> {
    return this.#readList('questions');
  }

  /** Creates a question without an id, and updates one with. */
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

  /** Not marked as a write: a screen waits for it to open, and sending it again does no harm. */
  submitLoginConsent(): Observable<ApiResponse> {
    return this.#http.put(this.#address('consents/setConsentSession'), this.#user());
  }

  /** A refusal fails too: an empty list would tell the field that its stored type is no more. */
  getTipoUsuarioAC(search = '', id = ''): Observable<UserType[]> {
    return this.#http
      .read(this.#address('userTypes'), { id, search, maxResp: 15 })
      .pipe(map((reply) => firstRowsIn<UserType>(reply)));
  }

  downloadByQuestion(params: RgpdDownloadParams): Promise<ApiResponse> {
    // The first segment is the user type, of which the export offers no choice.
    const path = 'consentsByQuestion/undefined';
    return this.#export('rgpd-export-by-question', path, params, 'By_Questions');
  }

  downloadByUser(params: RgpdDownloadParams): Promise<ApiResponse> {
    return this.#export('rgpd-export-by-user', 'consentsByQuestionOrderUser', params, 'By_User');
  }

  /** An empty record stands for a new question. */
  setSelectedParamConsent(question: QuestionRow | undefined): void {
    this.#handOver().question = question;
  }

  getSelectedParamConsent(): QuestionRow | undefined {
    return this.#handOver().question;
  }

  /** Nothing when the new question starts a consent title of its own. */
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

  /** Status 0 when no workbook was saved; the user has then been told. */
  async #export(model: string, path: string, params: RgpdDownloadParams, name: string) {
    const base = this.#config.getConfigValue('api') || this.#http.getHttpServer();
    const query = encodeURIComponent(params.getQuery());
    const address = `${base}${FAMILY}questions/${path}/${params.getPath()}${query}`;
    const saved = await this.#spreadsheets.exportModel(model, address, name);
    return { status: saved ? 1 : 0, message: [] };
  }

  // For hosts: nothing here calls these.

  getValidateConsent(): Promise<ServerRow[]> {
    return this.#readList('consents/validateConsent', this.#user());
  }
}
