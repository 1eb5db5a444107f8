import { asRows } from '@core/http/read-reply';
import { KelNgDateService } from '@framework/dates/date-service';
import { ISO_MASK } from '@framework/values/date-formats';
import { fieldOf } from '@framework/values/field-of';
import { readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';

type Id = number | string;

/** A question as the server sends it. Its `text` is HTML, kept escaped. */
export interface QuestionRow {
  id?: Id;
  title?: string;
  text?: string;
  dt_ini?: string;
  dt_end?: string;
  user_type?: string;
  /** Missing in the administration's list, which isn't about one user. */
  consent_given_date?: string;
}

/** The questions under one consent title. */
export interface QuestionGroupRow {
  id?: Id;
  title?: string;
  /** The number of questions, in the administration's list. */
  num_perguntas?: Id;
  /** The number of questions, in a user's list. */
  n_perguntas?: Id;
  detalhe?: unknown;
}

export interface UserType {
  id: Id;
  value: string;
}

/** One answer of one user: `valid` is "1" for a consent and "0" for its withdrawal. */
export interface ConsentRecord {
  id: string;
  userId: string;
  valid: '1' | '0';
}

/** One question as its user sees it. */
export class RgpdConsent {
  readonly id: string;
  readonly title: string;
  readonly text: string;
  readonly dtIni: string;
  readonly dtFim: string;
  /** Empty until the user has consented, and again after they have withdrawn their consent. */
  consentGivenDate: string;
  /** Whether the consent was given when the list was read. */
  readonly validated: boolean;

  constructor(row: QuestionRow) {
    this.id = asText(row.id);
    this.title = asText(row.title);
    this.text = asText(row.text);
    this.dtIni = asText(row.dt_ini);
    this.dtFim = asText(row.dt_end);
    this.consentGivenDate = asText(row.consent_given_date);
    this.validated = !!this.consentGivenDate;
  }
}

export type RgpdConsentList = RgpdConsent[];

export class RgpdQuestionGroup {
  readonly id: string;
  readonly titleCons: string;
  readonly numPergunta: Id;
  readonly detalhe: RgpdConsentList;

  constructor(row: QuestionGroupRow) {
    this.id = asText(row.id);
    this.titleCons = asText(row.title);
    this.numPergunta = row.n_perguntas ?? '';
    this.detalhe = questionsOf(row).map((question) => new RgpdConsent(question));
  }
}

export type RgpdQuestionGroupList = RgpdQuestionGroup[];

/** The question in the form. Its dates are texts until the user picks others. */
export class RgpdQuestionForm {
  id: Id;
  titleCons: string;
  text: string;
  dtIni: unknown;
  dtFim: unknown;
  tipoUsuario?: UserType | '';
  /**
   * The dates as the server sent them. If one can't be read, its field is empty, but a save must
   * keep it.
   */
  readonly #stored: Pick<QuestionRow, 'dt_ini' | 'dt_end'>;

  constructor(row: QuestionRow = {}) {
    this.#stored = row;
    this.id = row.id ?? '';
    this.titleCons = asText(row.title);
    this.text = asText(row.text);
    this.dtIni = formatDay(row.dt_ini);
    this.dtFim = formatDay(row.dt_end);
    if (asText(row.user_type)) this.tipoUsuario = { id: asText(row.user_type), value: '' };
  }

  getFormData() {
    return {
      id: asText(this.id),
      title: this.titleCons,
      text: this.text,
      dtIni: formatDay(this.dtIni, 'YYYYMMDD') || unreadable(this.#stored.dt_ini),
      dtEnd: formatDay(this.dtFim, 'YYYYMMDD') || unreadable(this.#stored.dt_end),
      userType: asText(fieldOf(this.tipoUsuario, 'id')),
    };
  }
}

export interface ExportKind {
  /** By user or by question. */
  code: 'U' | 'Q';
  value: string;
}

export class RgpdDownloadParams {
  /** The question's id. "" exports all questions. */
  idQuest: string;
  dtIni: unknown = '';
  dtFim: unknown = '';
  exporType: ExportKind = { code: 'U', value: '' };

  constructor(question: QuestionRow = {}) {
    this.idQuest = asText(question.id);
  }

  getQuery(): string {
    const [questId, start, end] = this.#values();
    return `?questId=${questId}&dataInicio=${start}&dataFim=${end}`;
  }

  /** The end of the export's path. The server expects "undefined" there for a missing value. */
  getPath(): string {
    return this.#values()
      .map((value) => value || 'undefined')
      .join('/');
  }

  #values(): string[] {
    return [this.idQuest, formatDay(this.dtIni), formatDay(this.dtFim)];
  }
}

export function questionsOf({ detalhe }: QuestionGroupRow): QuestionRow[] {
  return [detalhe].flat().flatMap((row) => asRows<QuestionRow>(row) ?? []);
}

const unreadable = (date: unknown) =>
  formatDay(date) ? '' : KelNgDateService.getDateStaticCustom(date, 'YYYYMMDD');

/** Formats a day; "" if it's no date. Ignores a stored time: the time zone could change the day. */
export function formatDay(value: unknown, mask = ISO_MASK): string {
  const day = typeof value === 'string' ? value.replace(/^(\d{4}-\d\d-\d\d)[T ].*/, '$1') : value;
  const date = readDate(day);
  return date.isValid() ? date.format(mask) : '';
}
