import { asRows } from '@core/http/read-reply';

export interface Questionnaire {
  codigoFormulario?: string;
  idFormulario?: string | number;
  /** How many questions it has. */
  perguntas?: number;
  /** The answers, in groups. */
  respostas?: { value?: unknown }[][];
}

export interface TrainingEvaluationRecord {
  id?: string | number;
  status?: string;
  acaoNome?: string;
  formulario?: Questionnaire | '';
}

/** How a questionnaire is opened: afresh, to go on with it, or only to be read. */
export type EvaluationMode = 'insert' | 'edit' | 'view';

/** The user's questionnaire on one training action. */
export class TrainingEvaluation {
  id: string | number;
  /** "C" not started, "P" in progress, "F" finished. */
  status: string;
  acaoNome: string;
  formulario: Questionnaire | '';

  constructor(record: TrainingEvaluationRecord = {}) {
    this.id = record.id ?? '';
    this.status = record.status ?? '';
    this.acaoNome = record.acaoNome ?? '';
    this.formulario = record.formulario ?? '';
  }

  // Public API: organisations' own screens use these.

  progress(): { answered: number; questions: number; percent: number } {
    const { respostas, perguntas } = this.formulario || {};
    const answers = asRows<{ value?: unknown }>([respostas || []].flat(2)) ?? [];
    const answered = answers.filter(({ value }) => value).length;
    const questions = Number(perguntas) || 0;
    return { answered, questions, percent: questions && (answered * 100) / questions };
  }

  /** `finish` closes the questionnaire; otherwise it stays in progress. */
  toJsonData(withForm: boolean, finish: boolean): object {
    if (!withForm) return {};
    const form = this.formulario || {};
    const checklist = JSON.stringify({
      codigoFormulario: form.codigoFormulario || '',
      respostas: form.respostas || [],
      idFormulario: form.idFormulario || '',
      perguntas: form.perguntas || 0,
      finalizar: finish,
    });
    return { avaliacao: { checklist } };
  }
}
